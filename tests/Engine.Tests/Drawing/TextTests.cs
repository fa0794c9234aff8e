/*
 * Checks how labels order, break, shrink and colour their text, mostly from outside: by the links
 * found at a point, by measured sizes, or by pixels. New builds a label of a given frame on the
 * shared stage, and many tests lay out the expected lines as labels of their own to compare with.
 * DrawsAt and Ink look for letters in a finished picture. Texts.RightToLeft is static, so Dispose
 * resets it for the tests that follow.
 */
namespace Engine.Tests;

public sealed class TextTests : IDisposable
{
    private readonly Stage stage_ = new(1280);

    public void Dispose()
    {
        Texts.RightToLeft = false;
        stage_.Dispose();
    }

    private static Label New(string text, float width = 1200, float height = 200)
    {
        // The object's name matters as well: EvenLetters is told to look for "label" further down.
        var label = new SceneObject("label").AddComponent<Label>();
        label.Frame.Size = new(width, height);
        label.Text = text;
        return label;
    }

    /// <summary>The parts marked as links, as the eye meets them from left to right.</summary>
    [Theory]
    [InlineData("<link=1>Ann</link> <link=2>محمد</link> <link=3>علي</link> <link=4>won</link>", false, "1324")]
    [InlineData("<link=1>مرحبا</link> <link=2>Ann</link> <link=3>Lee</link> <link=4>كيف</link>", true, "4231")]
    [InlineData("<link=1>مرحبا</link> Ann <link=2>(12)</link> <link=3>كيف</link>", true, "321")]
    [InlineData("<link=1>محمد</link> <link=2>5</link> points", false, "21")]
    [InlineData("<link=1>\u2068محمد\u2069</link> <link=2>5</link> points", false, "12")]
    [InlineData("<link=1>+</link><link=2>50</link> نقطة", true, "12")]
    [InlineData("رهان <link=1>250</link><link=2>+</link>", true, "12")]
    [InlineData("المركز <link=1>4</link>–<link=2>5</link>", true, "12")]
    [InlineData("ادفع <link=1>$</link><link=2>5</link>", true, "12")]
    [InlineData("<link=1>3</link> / <link=2>12</link>", true, "12")]
    [InlineData("<link=1>3,99</link> <link=2>€</link>", true, "12")]
    [InlineData("<link=1>كلمة</link>-<link=2>5</link>", true, "21")]
    [InlineData("<link=1>7</link> <link=2>أيام</link>", true, "21")]
    public void Scripts_that_run_the_other_way_mix(string text, bool inArabic, string seen)
    {
        var label = New(text);
        Texts.RightToLeft = inArabic;
        var order = "";
        // Walks along the middle of the label from edge to edge and notes a link when it isn't the
        // last one noted. Hits of 1, 1, nothing, 3, 3, 2, 4 give "1324", and a link torn in two by
        // another would appear twice.
        for (var x = -600; x < 600; x += 4)
            if (label.LinkAt(new(x, 0)) is { } link && !order.EndsWith(link)) order += link;
        Assert.Equal(seen, order);
    }

    /// <summary>Urdu stands at the left like English, and is read from the right: so is its second line.</summary>
    [Fact]
    public void Each_line_begins_where_its_readers_do()
    {
        var label = New("<link=1>پانسہ</link> پھینکیں اور گوٹی کو گھر لے جائیں\n<link=2>جیت</link>", 1200, 100);
        label.Align = TextAlign.Left;
        // The last x at which the link is hit is its right edge. The first line is looked for
        // above the middle, at 20, the second below it, at -20. Last throws if the link isn't
        // there at all.
        float Right(string link) => Enumerable.Range(-600, 1200).Last(x => label.LinkAt(new(x, link == "1" ? 20 : -20)) == link);
        Assert.Equal(Right("1"), Right("2"), 2f);
        // The frame ends at 600, so a right edge this far in shows that the text does stand at the
        // left.
        Assert.InRange(Right("1"), -300, 300);
    }

    [Theory]
    [InlineData(300, "Laternennächte")]
    [InlineData(180, "Laternen-", "nächte")]
    [InlineData(140, "La-", "ternen-", "nächte")]
    public void A_long_word_is_parted_where_it_may_be(float width, params string[] lines)
    {
        // The soft hyphens mark the two places where the word may be parted. They show as a hyphen
        // only where a line ends.
        var label = New("La\u00adternen\u00adnächte", width);
        // Each expected line gets a wide label of its own, so the sum of their heights and the
        // widest of them are what the parted word must measure.
        var apart = lines.Select(line => New(line)).ToArray();
        Assert.Equal(apart.Sum(line => line.Ink.Height), label.Ink.Height, .1f);
        Assert.Equal(apart.Max(line => line.Ink.Width), label.Ink.Width, .1f);
    }

    [Theory]
    [InlineData("On y va !", "On y", "va !")]
    [InlineData("On <b>y</b> !", "On", "<b>y</b> !")]
    [InlineData("La « nuit »", "La", "« nuit »")]
    [InlineData("Win · Rush", "Win ·", "Rush")]
    [InlineData("Noch 25 %", "Noch", "25 %")]
    [InlineData("باقي <b>٢٥</b> ٪", "باقي", "<b>٢٥</b> ٪")]
    [InlineData("Coins ×2", "Coins", "×2")]
    public void No_line_begins_with_a_lone_sign(string text, params string[] lines)
    {
        // Two units less than the text needs on one line, so it has to break, and only the place
        // of the break is in question.
        var label = New(text, New(text).PreferredSize.X - 2);
        var apart = lines.Select(line => New(line)).ToArray();
        Assert.Equal(apart.Max(line => line.PreferredSize.X), label.Ink.Width, 4f);
        Assert.Equal(apart.Sum(line => line.PreferredSize.Y), label.PreferredHeight(label.Frame.Size.X), .1f);
    }

    [Fact]
    public void What_a_player_wrote_is_shown_as_it_is()
    {
        var label = New($"{Label.Quote("<link=1>Ann</link><size=900>")} won");
        for (var x = -600; x < 600; x += 8) Assert.Null(label.LinkAt(new(x, 0)));
        // The height is that of one line at the usual size, so the quoted size tag had no effect
        // either.
        Assert.InRange(label.PreferredSize.Y, 40, 50);
    }

    [Theory]
    [InlineData("red")]
    [InlineData("#FF0000")]
    [InlineData("#FF0000FF")]
    public void Colours_stand_in_texts_as_they_do_in_views(string color)
    {
        // Letters this large have pixels they cover fully, which keep the pure colour. Edges are
        // blended with the backdrop.
        New($"<color={color}>HHH</color>").FontSize = 150;
        using var image = SkiaSharp.SKBitmap.Decode(stage_.Picture(1280));
        Assert.Contains(SkiaSharp.SKColors.Red, image.Pixels);
    }

    [Fact]
    public void Counters_stand_still()
    {
        var (ones, eights) = (New("11,111"), New("88,888"));
        // Makes sure that ones are narrower than eights to begin with, else equal widths later
        // would prove nothing.
        Assert.True(ones.PreferredSize.X < eights.PreferredSize.X - 5);
        ones.EvenDigits = eights.EvenDigits = true;
        Assert.Equal(ones.PreferredSize.X, eights.PreferredSize.X, .01);
    }

    [Fact]
    public void Long_texts_shrink_break_or_end_in_dots()
    {
        var label = New("Marmalade and her friends", 300, 60);
        label.Wraps = false;
        Assert.True(label.PreferredSize.X > 300);
        label.Shortens = true;
        // The frame is 300 wide, so 322 looks at a strip just outside it and 280 at one near its
        // inner end: shortened text must reach the second and not the first.
        Assert.False(DrawsAt(label, 322));
        Assert.True(DrawsAt(label, 280));
        label.Shortens = false;
        Assert.True(DrawsAt(label, 322));
        label.SmallestSize = 10;
        Assert.False(DrawsAt(label, 322));

        // Half the size on one line, so it takes two; a single word is never torn apart for that.
        label = New("Leave the table", 240, 130);
        (label.FontSize, label.SmallestSize) = (56, 20);
        Assert.InRange(label.Standing.Size, 45, 56);
        label.Text = "Marmalades";
        Assert.True(label.Standing is ( < 50, true));
        Assert.True(label.PreferredHeight(240) < 71);

        // Its dots come from another font than Arabic letters.
        foreach (var (letter, lines) in new[] { ('W', 4), ('ه', 2) })
        {
            // Sixty letters without a space have to be broken inside the word. The height shows
            // that this happened, and the empty strip beside the frame that no line runs out of
            // it.
            label = New(new string(letter, 60) + "…", 300, 400);
            Assert.True(label.PreferredHeight(300) > lines * 45);
            Assert.False(DrawsAt(label, 322));
        }
    }

    [Fact]
    public void Texts_side_by_side_have_letters_of_one_size()
    {
        var labels = new[] { "Play", "With all your friends" }.Select(text => New(text, 240)).ToArray();
        var row = new SceneObject("row");
        foreach (var label in labels)
        {
            label.Object.SetParent(row);
            (label.Wraps, label.FontSize, label.SmallestSize) = (false, 48, 10);
        }
        row.AddComponent<EvenLetters>().Labels = ["label"];
        stage_.Advance(.1);
        // The longer text has to shrink to fit 240 on one line, and the short one follows it
        // though it had room.
        Assert.Equal(labels[1].Standing, labels[0].Standing);
        Assert.InRange(labels[0].Standing.Size, 15, 40);
        // A text that fits at 48 takes away the reason to shrink, so both labels must grow back.
        labels[1].Text = "Together";
        // The number of a badge is none of them.
        var (badge, number) = (new SceneObject("badge", row).AddComponent<ReddotNotif>(), New("3", 240));
        number.FontSize = 30;
        // This object is called "label" too, and its size is 30. Counted in with the others, it
        // could pull them down from 48.
        number.Object.SetParent(badge.Object);
        badge.UpdateNum(3);
        stage_.Advance(.1);
        Assert.All(labels, label => Assert.Equal(48, label.Standing.Size));
    }

    // Whether anything is drawn in the twenty units left of that distance from the label's left edge.
    private bool DrawsAt(Label label, float x)
    {
        // Leaves its mark on the stage: the other labels stay hidden and this one stays aligned to
        // the left.
        foreach (var other in stage_.Scenes.FindComponents<Label>(true)) other.Object.SetActive(other == label);
        label.Align = TextAlign.Left;
        using var image = SkiaSharp.SKBitmap.Decode(stage_.Picture(1280));
        // One pixel is one unit here and 640 is the centre. A centred label 300 wide starts at
        // 490, so 322 gives 812 and columns 792 to 811 are searched.
        var left = (int)(640 + label.Frame.WorldBounds.X + x);
        for (var i = left - 20; i < left; i++)
            for (var j = 340; j < 940; j++)
                if (image.GetPixel(i, j) != stage_.Renderer.Backdrop) return true;
        return false;
    }

    [Fact]
    public void Who_hears_that_a_text_was_laid_out_may_change_it()
    {
        var label = new SceneObject("label").AddComponent<Label>();
        label.Frame.Size = new(400, 100);
        label.Text = "long";
        // The handler sets the text each time it is told, and reading Standing below must still
        // come to an end.
        label.LaidOut.Add(() => label.Text = "short");
        Assert.True(label.Standing.Fits);
    }

    /// <summary>Each takes room for all that is inside it: a long name full of them would take all there is.</summary>
    [Fact]
    public void Directions_nest_only_so_deep()
    {
        var label = new SceneObject("label").AddComponent<Label>();
        label.Text = "name";
        // Measures a plain text first, so that what is made at first use isn't counted below.
        _ = label.PreferredSize;
        // The sign opens a stretch that runs from right to left, and none of the 5000 is closed,
        // so each would lie inside the one before.
        label.Text = new string('\u2067', 5000) + "name";
        var before = GC.GetAllocatedBytesForCurrentThread();
        Assert.InRange(label.PreferredSize.X, 50, 150);
        // The limit is 20 MiB, for the measuring alone: the long text was made before the count
        // began.
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 20 << 20);
    }

    [Fact]
    public void A_text_that_sticks_out_of_its_frame_is_painted_whole_and_leaves_nothing()
    {
        var label = new SceneObject("label").AddComponent<Label>();
        (label.Frame.Size, label.FontSize, label.Wraps) = (new(20, 100), 100, false);
        Assert.Equal(0, Ink());
        label.Text = "HHHHHHHHHH";
        Assert.InRange(Ink(), 200, 400);
        label.Text = "";
        Assert.Equal(0, Ink());

        // Columns of the picture in which something is written.
        int Ink()
        {
            stage_.Step(.02);
            using var pixels = stage_.Renderer.Draw(640, 640).Surface.PeekPixels();
            return Enumerable.Range(0, 640).Count(x => pixels.GetPixelColor(x, 320) != stage_.Renderer.Backdrop);
        }
    }
}
