/*
 * Lays out views written as XML on a test stage and compares the resulting frames with sizes and
 * places worked out by hand. ShowXml returns a view that is already arranged, so its frames can be
 * read at once; after a later change a test lets time pass with Advance or Step before it reads
 * again. World y runs upwards, so a distance from the top is the parent's top minus the child's.
 * Texts.RightToLeft and NotchSafeArea.Insets are static and outlive a stage: Dispose resets the
 * first, the notch test itself the second.
 */
namespace Engine.Tests;

public sealed class LayoutTests : IDisposable
{
    private readonly TestStage stage_ = new();

    public void Dispose()
    {
        // The direction of writing is static, so a test that fails while it is true would
        // otherwise hand mirrored layouts to the tests after it.
        Texts.RightToLeft = false;
        stage_.Dispose();
    }

    /// <summary>Left, top, width and height of the children, from the view's upper left corner.</summary>
    private string Arranged(string xml)
    {
        var view = stage_.ShowXml(xml);
        var box = view.Frame.WorldBounds;
        // Children that are hidden or placed freely are listed too, in the order of the XML. The
        // format rounds to whole units, so a width of 93.33 reads as 93 and a place of 95.5 as 96.
        return string.Join(" | ", view.Children.Select(c => c.Frame.WorldBounds).Select(b => $"{b.X - box.X:0},{box.Top - b.Top:0} {b.Width:0}x{b.Height:0}"));
    }

    /// <summary>
    /// The sums behind some cases: a shape without a size takes one share, so 400 less 20 of
    /// spacing and the fixed 100 leaves 280, split 1 to 2 into 93 and 187. With expandsWidth the
    /// 200 left over goes in equal parts to both columns. In the column, the free and the hidden
    /// shape use neither room nor spacing: 300 - 20 - 30 - 2 * 10 = 230 for the last. A cell width
    /// of 0 means that columns fill the grid: leastWidth 150 allows two (2 * 150 + 20 = 320), 170
    /// only one (360 is over 340).
    /// </summary>
    [Theory]
    [InlineData("<row w='400' h='100' spacing='10'><shape w='50' h='20'/><shape w='60' h='40'/></row>", "0,40 50x20 | 60,30 60x40")]
    [InlineData("<row w='400' h='100' align='bottom-right' isReversed='true' padding='5'><shape w='50' h='20'/><shape w='60' h='40'/></row>", "345,75 50x20 | 285,55 60x40")]
    [InlineData("<row w='400' h='100' spacing='10'><shape/><shape w='100' h='40'/><shape w='2*' h='*'/></row>", "0,0 93x100 | 103,30 100x40 | 213,0 187x100")]
    [InlineData("<row w='400' h='100' expandsWidth='true'><column><shape w='50' h='20'/></column><column><shape w='150' h='20'/></column></row>", "0,40 150x20 | 150,40 250x20")]
    [InlineData("<column w='200' h='300' spacing='10'><shape w='50' h='20'/><shape w='*' h='30'/><shape at='top-left' w='9' h='9'/><shape active='false' w='9' h='9'/><shape w='50' h='*'/></column>",
        "75,0 50x20 | 0,30 200x30 | 0,0 9x9 | 96,146 9x9 | 75,70 50x230")]
    [InlineData("<centerLastRowGridLayoutGroup w='340' h='300' columns='3' cell='100 50' spacing='20'><shape/><shape/><shape/><shape/></centerLastRowGridLayoutGroup>",
        "0,0 100x50 | 120,0 100x50 | 240,0 100x50 | 120,70 100x50")]
    [InlineData("<centerLastRowGridLayoutGroup w='340' h='300' columns='3' cell='100 50' spacing='20'><shape/><shape/></centerLastRowGridLayoutGroup>", "60,0 100x50 | 180,0 100x50")]
    [InlineData("<grid w='340' h='300' cell='100 50' spacing='20'><shape/><shape/><shape/><shape/></grid>", "0,0 100x50 | 120,0 100x50 | 240,0 100x50 | 0,70 100x50")]
    [InlineData("<grid w='340' h='300' rows='1' cell='0 50' spacing='20'><shape/><shape/></grid>", "0,0 160x50 | 180,0 160x50")]
    [InlineData("<grid w='340' h='300' leastWidth='150' cell='0 50' spacing='20'><shape/><shape/><shape/></grid>", "0,0 160x50 | 180,0 160x50 | 0,70 160x50")]
    [InlineData("<grid w='340' h='300' leastWidth='170' cell='0 50' spacing='20'><shape/><shape/></grid>", "0,0 340x50 | 0,70 340x50")]
    public void Children_are_placed(string xml, string places) => Assert.Equal(places, Arranged(xml));

    [Fact]
    public void What_has_content_is_as_large_as_that()
    {
        var view = stage_.ShowXml("<column padding='10' spacing='5'><row name='in'><shape w='50' h='20'/><shape w='50' h='30'/></row><shape w='80' h='10'/></column>");
        // The row is 50 + 50 wide and 30 high. The column adds 10 of padding on each side, 5 of
        // spacing and the lower shape: 100 + 20 = 120 and 30 + 5 + 10 + 20 = 65.
        Assert.Equal(new(120, 65), view.Frame.Size);
        view.Find("in")!.Children[0].Frame.Width = 90;
        stage_.Advance(.01);
        Assert.Equal(new(160, 65), view.Frame.Size);
        view.Find("in")!.SetActive(false);
        stage_.Advance(.01);
        // A hidden row takes its spacing with it: 80 + 20 wide and 10 + 20 high, with no 5 left
        // over.
        Assert.Equal(new(100, 30), view.Frame.Size);
    }

    [Fact]
    public void A_row_that_is_filled_anew_is_right_in_the_very_next_picture()
    {
        // The template stays among the row's children as the source for copies, which is why the
        // loop below spares it, but it must take no share of the width.
        var row = stage_.ShowXml("<row w='400' h='100'><template id='Cell'><shape w='*' h='20'/></template></row>");
        var cell = row.Find("Cell")!;
        for (var fill = 0; fill < 2; fill++)
        {
            // ToArray takes the list down before the first Destroy, so that changes to the
            // children can't disturb the loop.
            foreach (var old in row.Children.Where(child => child != cell).ToArray()) old.Destroy();
            var fresh = Views.Copy(cell.GetComponent<Shape>()!, row).Frame;
            // A single step has to be enough. If the destroyed cell of the round before, or the
            // template, still counted, two widths of '*' would share the 400 and the fresh cell
            // would get 200.
            stage_.Stage.Step(.01);
            Assert.Equal(400, fresh.Width);
        }
    }

    [Fact]
    public void A_column_folds_in_a_broad_window_only_and_what_scrolls_becomes_lower_instead()
    {
        var view = stage_.ShowXml("""
            <object w="1000" h="500">
              <foldingColumn name="plain" w="300"><shape name="first" w="*" h="400"/><shape w="*" h="200"/><shape w="*" h="200"/></foldingColumn>
              <foldingColumn name="list" w="300"><shape w="*" h="200"/><shape name="scrolls" w="*" minHeight="100" preferredHeight="900"/></foldingColumn>
            </object>
            """);
        var (plain, first) = (view.Find("plain")!, view.FindDeep("first")!);
        // The three shapes need 800 in a window 500 high, so the column folds into 400 and 200 +
        // 200. Its width becomes two columns of 300 with 48 between them.
        Assert.Equal((new(648, 400), 300f), (plain.Frame.Size, first.Frame.Width));
        // This one could not fit at its preferred 200 + 900 either, but it holds something that
        // can shrink to 100. It stays a single column as high as the window, and the shrinking
        // part gets 500 - 200 = 300.
        Assert.Equal((new(300, 500), 300f), (view.Find("list")!.Frame.Size, view.FindDeep("scrolls")!.Frame.Height));

        (view.Frame.Width, view.Frame.Height) = (400, 2000);
        stage_.Advance(.01);
        // At a width of 400 there is no room for 648, and a height of 2000 holds both lists whole:
        // 400 + 200 + 200 = 800 here, and the preferred 900 below.
        Assert.Equal(new(300, 800), plain.Frame.Size);
        Assert.Equal(900, view.FindDeep("scrolls")!.Frame.Height);
    }

    [Fact]
    public void Only_buttons_stand_at_the_foot_of_a_folded_column_and_no_list_of_things_to_press()
    {
        // The preferred heights add up to 950 in a window of 500. The list contains buttons but is
        // no Button itself, and that difference is what the test is about.
        var view = stage_.ShowXml("""
            <object w="1000" h="500">
              <foldingColumn w="300">
                <shape w="*" h="400"/>
                <shape name="above" w="*" h="100"/>
                <column name="list" w="*" minHeight="100" preferredHeight="350"><shape component="Button" w="*" h="*"/><shape component="Button" w="*" h="*"/></column>
                <shape name="button" component="Button" w="*" h="100"/>
              </foldingColumn>
            </object>
            """);
        stage_.Advance(.1);
        float Top(string name) => view.FindDeep(name)!.Frame.WorldBounds.Top;
        float Bottom(string name) => Top(name) - view.FindDeep(name)!.Frame.Height;
        // The lower edge of each part must be the upper edge of the next. Were the list pushed
        // down to the foot together with the button, a gap would open beneath "above".
        Assert.Equal((Bottom("above"), Bottom("list")), (Top("list"), Top("button")));
    }

    [Fact]
    public void Text_wraps_in_its_column_and_the_column_grows()
    {
        var view = stage_.ShowXml("<column w='300'><row w='*'><text name='t' w='*'>one</text></row><shape w='10' h='10'/></column>");
        // One line of text plus the shape of 10, the measure for the growth below.
        var low = view.Frame.Height;
        stage_.Find<Label>("t").Text = "one two three four five six seven eight nine ten eleven twelve";
        stage_.Advance(.01);
        Assert.Equal(300, view.Frame.Width);
        Assert.InRange(view.Frame.Height, low * 2, low * 8);
        // Nothing but the lower shape stands beside the row, so the row must have taken up all the
        // growth of the column.
        Assert.Equal(view.Frame.Height - 10, view.Children[0].Frame.Height, .01f);
        // Once the new height is settled, further time must not ask for another picture. A layout
        // that kept setting frames anew would turn this flag on again.
        stage_.Stage.NeedsDraw = false;
        stage_.Advance(.1);
        Assert.False(stage_.Stage.NeedsDraw);
    }

    [Fact]
    public void A_column_follows_whatever_changes_in_it()
    {
        var view = stage_.ShowXml("<column><row name='row'><text name='t' text='one'/><shape name='s' w='50' h='90' minWidth='80'/></row></column>");
        var (row, text, shape) = (view.Children[0], stage_.Find<Label>("t"), stage_.Find("s")!);
        // Makes one change, lets one short stretch of time pass and gives the column's height
        // after it. The calls build on each other, since each change stays in force for the next.
        float Height(Action change)
        {
            change();
            stage_.Advance(.01);
            return view.Frame.Height;
        }
        var line = Height(() => shape.SetActive(false));
        Assert.InRange(line, 30, 60);
        Assert.Equal(line * 2, Height(() => text.Text = "one\ntwo"), .01f);
        // The text changes while its row is hidden, so its new height has to be picked up when the
        // row is shown, not when the text is set.
        Height(() => row.SetActive(false));
        text.Text = "one\ntwo\nthree";
        Assert.Equal(line * 3, Height(() => row.SetActive(true)), .01f);
        // A LayoutItem overrules the text's own height only while it is present and enabled.
        // Switching it off or destroying it must bring back the three lines.
        Assert.Equal(200, Height(() => text.AddComponent<LayoutItem>().PreferredHeight = 200));
        Assert.Equal(line * 3, Height(() => text.GetComponent<LayoutItem>()!.Enabled = false), .01f);
        Assert.Equal(200, Height(() => text.GetComponent<LayoutItem>()!.Enabled = true));
        Assert.Equal(line * 3, Height(() => text.GetComponent<LayoutItem>()!.DestroyNow()), .01f);
        // A free text no longer counts in the row, so the shape alone sets the height, 90 instead
        // of three lines.
        Assert.Equal(90, Height(() => { text.Frame.IsFree = true; shape.SetActive(true); }));
    }

    [Fact]
    public void A_language_that_runs_to_the_left_mirrors_all_but_what_keeps_its_sides()
    {
        var view = stage_.ShowXml("""
            <object w="600" h="400" x="50">
              <row at="top-left" x="20" w="300" spacing="10" padding="5 0 15 0"><shape w="50" h="20" rotation="30"/>
                  <column w="*" align="left"><text align="left">a</text><shape w="40" h="10"/></column></row>
              <grid at="right" w="200" h="90" columns="2" cell="0 20" spacing="4"><shape/><shape/><shape/></grid>
              <shape w="*" h="50" margin="10 0 70 0" pivot="left"/>
              <scrollView at="bottom" horizontal="true" vertical="false" w="200" h="50"><row id="Content" at="left" h="*"><shape w="300" h="9"/><shape name="last" w="70" h="9"/></row></scrollView>
              <object name="dial" keepsSides="true" at="bottom-left" w="100" h="100"><shape name="mark" at="left" w="10" h="10"/></object>
            </object>
            """);
        // The dial keeps its sides: it moves to the other side as a whole, but the mark inside
        // stays at its left. The mark is therefore left out of the mirrored items and checked by
        // itself.
        var mark = stage_.Find("mark")!;
        var others = view.Descendants().Where(o => o != mark).ToArray();
        var before = others.Select(o => o.Frame.WorldBounds).ToArray();
        Texts.RightToLeft = true;
        stage_.Advance(.01);
        // Mirroring is about world x = 0, so the new left edge is the old right edge with its sign
        // turned: an item from 20 to 70 must now begin at -70, with its width unchanged.
        foreach (var (item, place) in others.Zip(before))
            Assert.True(Math.Abs(item.Frame.WorldBounds.X + place.Right) < .01f && item.Frame.WorldBounds.Width == place.Width,
                $"{item}: {place} {item.Frame.WorldBounds}");
        Assert.Equal(stage_.Find("dial")!.Frame.WorldBounds.X, mark.Frame.WorldBounds.X);

        // Code goes on thinking in the world, and a list is pulled towards its beginning.
        var list = stage_.Find<ScrollView>("scrollView");
        // The content is 300 + 70 = 370 wide in a window of 200, which leaves 170 to scroll.
        // Pulling to the right by 120 moves on from the beginning, and the offset still counts up
        // from 0.
        stage_.Drag(list.Frame.WorldBounds.Center, new(120, 0));
        Assert.InRange(list.Offset.X, 100, 170);
        list.ScrollToTargetObject(stage_.Find("last")!);
        stage_.Advance(.1);
        Assert.Equal(170, list.Offset.X);
        var child = view.Children[0].Children[0].Frame;
        // Mirroring must not touch a position that code sets: what is written is what is read
        // back.
        child.Position = new(7, 8);
        Assert.Equal((7, 8), (child.Position.X, child.Position.Y));

        Texts.RightToLeft = false;
        list.Offset = default;
        // The spacing ends at its old value. Changing it makes the row place its children again,
        // which has to undo the (7, 8) set by hand before the comparison with the first places.
        view.Children[0].GetComponent<Row>()!.Spacing++;
        view.Children[0].GetComponent<Row>()!.Spacing--;
        stage_.Advance(.01);
        Assert.Equal(before, others.Select(o => o.Frame.WorldBounds));
    }

    [Fact]
    public void A_ratio_is_kept()
    {
        var view = stage_.ShowXml("<object w='300' h='100'><shape w='200' h='10' ratio='4'/><shape w='1' h='1' ratio='2' AspectFitter.mode='inside'/></object>");
        // By default the width rules: 200 / 4 = 50, and the height of 10 that was given is
        // dropped.
        Assert.Equal(new(200, 50), view.Children[0].Frame.Size);
        // Inside the parent of 300 x 100 the height is the limit: 100 high makes 200 wide. In the
        // narrow parent below the width is the limit, and 40 wide makes 20 high.
        Assert.Equal(new(200, 100), view.Children[1].Frame.Size);
        view.Frame.Size = new(40, 400);
        stage_.Advance(.01);
        Assert.Equal(new(40, 20), view.Children[1].Frame.Size);
    }

    [Fact]
    public void What_keeps_off_the_notch_follows_it()
    {
        var frame = stage_.ShowXml("<object component='NotchSafeArea'/>").Frame;
        NotchSafeArea.Insets = new(10, 100, 0, 20);
        stage_.Advance(.1);
        // The frame loses 10 of the stage's 1280 at one side only, so its centre moves by half of
        // that, 5.
        Assert.Equal((1270, 2156, 5), (frame.Width, frame.Height, frame.WorldBounds.Center.X));
        NotchSafeArea.Insets = default;
        stage_.Advance(.1);
        Assert.Equal(1280, frame.Width);
    }
}
