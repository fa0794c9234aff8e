/*
 * Checks how XML views become scene objects: components and fields, styles, states, templates,
 * slots, clips and layout. Views are shown on the fixture's own stage, which moves time on by hand
 * and plays the player's taps; the objects that come out are then asked for text, colour, size or
 * place. Views, Texts and Tweens are static, so a method that sets something there puts it back
 * before it ends.
 */
using System.Numerics;
using SkiaSharp;

namespace Engine.Tests;

public sealed class ViewTests : IDisposable
{
    private readonly TestStage stage_ = new();

    public void Dispose() => stage_.Dispose();

    private enum Mood { Calm, VeryHappy }

    /// <summary>
    /// Ids find their fields without regard to case or the trailing underscore: id Title fills
    /// title_, id content fills Content. A Bound field left empty is an error unless it is
    /// Optional, so a valid view of this class needs a Title but no Extra.
    /// </summary>
    private class Popup : Component
    {
        [Bound] private Label title_ = null!;
        [Bound(Optional = true)] public Button? Extra;
        public SceneObject Content = null!;
        public Picture[] Stars = [];
        public List<SceneObject> Rows { get; private set; } = [];
        public Mood Mood;
        public int Taps;
        public string Title => title_.Text;
        private void OnTap() => Taps++;
    }

    private class Row2 : Component { public Label Name = null!; }

    /// <summary>
    /// Row2 has a Name but no Stars, so the picture inside it goes up to Popup, which ends with two
    /// Stars, while the text stays with Row2. An id used twice fills an array or a list.
    /// </summary>
    [Fact]
    public void Ids_fill_the_fields_of_the_nearest_class_that_has_them()
    {
        var view = stage_.ShowXml("""
            <object component="Popup" mood="very-happy">
              <column id="content"><text id="Title">Hello</text></column>
              <object component="Row2"><text id="Name">inner</text><picture id="Stars"/></object>
              <picture id="Stars"/>
              <object id="Rows"/><object id="Rows"/>
              <touchCatcher component="Button" tap="OnTap" name="Free" w="100" h="100"/>
            </object>
            """);
        var popup = view.GetComponent<Popup>()!;
        Assert.Equal(("Hello", Mood.VeryHappy, 2, 2), (popup.Title, popup.Mood, popup.Stars.Length, popup.Rows.Count));
        Assert.Same(view.Find("content"), popup.Content);
        Assert.Equal("inner", view.GetComponentInChildren<Row2>()!.Name.Text);
        stage_.Tap("Free");
        Assert.Equal(1, popup.Taps);

        // A copy must hold its own children: a Content that still pointed into the first view
        // would change the wrong object.
        var copy = view.Copy().GetComponent<Popup>()!;
        Assert.Same(copy.Object.Find("content"), copy.Content);
    }

    /// <summary>
    /// The number in brackets is the line of the faulty element, counted from 1: two line breaks
    /// come before the text with fontSise, hence view(3). A required field without an id is
    /// reported at the object that carries the component.
    /// </summary>
    [Theory]
    [InlineData("<object component='Popup'>\n<object/></object>", "view(1)", "title_")]
    [InlineData("<object component='Popup'><text id='Title'/>\n<text id='Nothing'/></object>", "view(2)", "'Nothing'")]
    [InlineData("<object component='Popup'><object id='Title'/></object>", "view(1)", "no Label")]
    [InlineData("<object component='Popup'><text id='Title'/><text id='Title'/></object>", "view(1)", "two")]
    [InlineData("<object component='Popup'><text id='Title'/>\n<touchCatcher component='Button' tap='OnTop'/></object>", "view(2)", "OnTop()")]
    [InlineData("<object>\n\n<text fontSise='3'/></object>", "view(3)", "'fontSise'")]
    [InlineData("<text fontSize='large'/>", "view(1)", "fontSize=\"large\"")]
    [InlineData("<object><blink/></object>", "view(1)", "'blink'")]
    [InlineData("<object>\n<text></object>", "view(2)", "")]
    [InlineData("<object><text style='loud'/></object>", "view(1)", "'loud'")]
    [InlineData("<object><view include='Lost'/></object>", "view(1)", "'Lost'")]
    [InlineData("<object><clip name='a'><track of='Ghost' x='0:1 1:2'/></clip></object>", "view(1)", "'Ghost'")]
    [InlineData("<object><text name='Title'/>\n<state name='selected'><set part='Ghost' y='3'/></state></object>", "view(2)", "'Ghost'")]
    [InlineData("<row><text name='Title'>\n<state name='selected' w='*'/></text></row>", "view(2)", "'Title'")]
    public void What_does_not_fit_is_reported_with_file_and_line(string xml, string place, string what)
    {
        var error = Assert.Throws<ViewException>(() => Engine.Views.Read(xml));
        Assert.StartsWith(place, error.Message);
        Assert.Contains(what, error.Message);
    }

    /// <summary>
    /// The style box.wide names no base and builds on box, the part of its name before the dot.
    /// Braces take an attribute of the element in use, or else the style's default, as face falls
    /// back to ink. The Icon stands only if an icon is given. A part named like one in the base,
    /// such as Label in box.red, changes that part.
    /// </summary>
    private const string Styles = """
        <styles>
          <color name="ink" value="#102030"/>
          <style name="box" base="shape" component="Button" face="ink" color="{face}" w="200" h="100" radius="10">
            <text part="Label" text="{text}" fontSize="20"/>
            <picture part="Icon" if="{icon}" art="{icon}"/>
            <state name="pressed" radius="4"><set part="Label" fontSize="18"/></state>
          </style>
          <style name="box.wide" w="400"/>
          <style name="box.red" base="box.wide" face="#FF000080"><text part="Label" fontSize="30"/></style>
          <style name="frame" base="object"><column part="Inside" slot="true" w="*" h="*"/></style>
        </styles>
        """;

    /// <summary>
    /// With Unwritten set, names that nothing answers to go to the handler and the view is still
    /// built. Collection demands exactly three faults in this order, so the speed attribute may not
    /// bring one of its own.
    /// </summary>
    [Fact]
    public void A_view_can_be_looked_at_before_its_class_is_written()
    {
        var missing = new List<string>();
        Engine.Views.Unwritten = fault => missing.Add(fault.Message);
        try
        {
            stage_.ShowXml("<object component='Row2 Tomorrow' speed='3'><text id='Name'>Hello</text><text id='Later'/><touchCatcher component='Button' tap='OnLater'/></object>");
        }
        finally { Engine.Views.Unwritten = null; }
        Assert.Equal("Hello", stage_.Text("Name"));
        Assert.Collection(missing, fault => Assert.Contains("Tomorrow", fault), fault => Assert.Contains("'Later'", fault),
            fault => Assert.Contains("OnLater()", fault));
    }

    /// <summary>
    /// The text passes through two files: Card hands it to Face, whose slot lies two levels down.
    /// Its parent must be Place, not the root of either view.
    /// </summary>
    [Fact]
    public void What_a_view_adds_to_another_stands_in_its_place_there_however_it_is_included()
    {
        using var files = new ViewFiles(("Face", "<object><object><object name='Place' slot='true'/></object><object/></object>"),
            ("Card", "<view include='Face'><text name='Own'>A</text></view>"));
        Assert.Equal("Place", stage_.ShowXml("<object><view include='Card'/></object>").FindDeep("Own")!.Parent!.Name);
    }

    [Fact]
    public void Styles_are_pieces_of_view_with_parts_states_and_a_place_for_children()
    {
        using var files = new ViewFiles(("Styles", Styles), ("Card", "<box text='{who}' who='nobody'><text name='Second'>{who}</text></box>"));
        var view = stage_.ShowXml("""
            <frame>
              <box name="plain" text="A"/>
              <box name="red" style="red" text="B"><set part="Label" fontWeight="900"/></box>
              <view include="Card" name="card" who="Ann" h="50"/>
              <template name="Copied"><box text="C"/></template>
            </frame>
            """);
        var inside = view.Find("Inside")!;
        Assert.Equal(["plain", "red", "card", "Copied"], inside.Children.Select(c => c.Name));
        Assert.False(inside.Find("Copied")!.ActiveSelf);

        var (plain, red) = (inside.Find("plain")!, inside.Find("red")!);
        Assert.Equal((new SKColor(0x10, 0x20, 0x30), 200f), (plain.GetComponent<Shape>()!.Color, plain.Frame.Width));
        // The width of 400 comes from box.wide, and the last two digits of the colour are its
        // opacity: hex 80 is 128.
        Assert.Equal((new SKColor(255, 0, 0, 128), 400f), (red.GetComponent<Shape>()!.Color, red.Frame.Width));
        var label = red.GetComponent<Button>()!.Label!;
        Assert.Equal(("B", 30f, 900), (label.Text, label.FontSize, label.FontWeight));
        Assert.Single(plain.Children);
        Assert.Equal("C", Engine.Views.Copy(inside.Find("Copied")!.GetComponent<Button>()!, inside).Label!.Text);
        Assert.True(inside.Children[^1].IsActive);
        Assert.Equal(("Ann", "Ann", 50f), (stage_.Text("card"), stage_.Text("Second"), inside.Find("card")!.Frame.Height));

        // Press holds the pointer down until the Up below. The label then returns to 30, the size
        // from box.red, not to the 20 of box.
        stage_.Press("red");
        Assert.Equal((4f, 18f), (red.GetComponent<Shape>()!.Radius, label.FontSize));
        stage_.Stage.Inputs.Up(default);
        stage_.Advance(.1);
        Assert.Equal((10f, 30f), (red.GetComponent<Shape>()!.Radius, label.FontSize));
    }

    /// <summary>
    /// The calls run from left to right and share the same cards. AB makes two, C reuses the first
    /// and hides the second, the empty string hides both, DEF makes a third. GHIJ comes without a
    /// maker, so J gets no card and three remain.
    /// </summary>
    [Fact]
    public void Each_thing_has_a_card_and_the_others_are_hidden()
    {
        var row = stage_.ShowXml("<row><template name='Card'><text/></template></row>");
        var template = row.Find("Card")!.GetComponent<Label>()!;
        List<Label> cards = [];
        string Show(string things, bool mayGrow = true)
        {
            Engine.Views.ShowEach(things, cards, (thing, card) => card.Text = $"{thing}", mayGrow ? () => Engine.Views.Copy(template, row) : null);
            return string.Concat(cards.Where(card => card.Object.IsActive).Select(card => card.Text));
        }
        Assert.Equal(["AB", "C", "", "DEF", "GHI"], [Show("AB"), Show("C"), Show(""), Show("DEF"), Show("GHIJ", mayGrow: false)]);
        Assert.Equal(3, cards.Count);
    }

    [Fact]
    public void A_button_comes_up_again_although_its_press_stops_all_motion()
    {
        using var files = new ViewFiles(("Styles", """
            <styles>
              <style name="box" base="shape" component="Button" w="200" h="100" radius="10"><state name="pressed" in=".1" out=".2" radius="4"/></style>
            </styles>
            """));
        var box = stage_.ShowXml("<box name='box'/>");
        // StopAll runs on the release, just when the pressed state is to start its way back, and
        // could freeze the radius at 4. The last .3 seconds are longer than the .2 that out takes.
        box.GetComponent<Button>()!.Clicked += Tweens.StopAll;
        stage_.Press("box");
        stage_.Advance(.2);
        stage_.Stage.Inputs.Up(default);
        stage_.Advance(.3);
        Assert.Equal(10, box.GetComponent<Shape>()!.Radius);
    }

    /// <summary>
    /// Left and foot count from the window's lower left corner, world bounds from its middle, hence
    /// the 640 and 400 taken off. Margins run left, top, right, bottom: a quarter of 1280 is 320,
    /// less 10 and 30 gives 280. What a state leaves out is kept, so with only w changed the foot
    /// stays at 800 - 20 - 80 = 700; but a new at drops the old y, so the first case has its foot
    /// at 0.
    /// </summary>
    [Theory]
    [InlineData("w='600'", "at='bottom-right' x='-30' w='200'", 1050, 0, 200, 80)]
    [InlineData("w='600'", "at='left' w='.25*' h='*' margin='10 20 30 40'", 10, 40, 280, 740)]
    [InlineData("w='600'", "w='*' margin='10 0'", 10, 700, 1260, 80)]
    [InlineData("w='600'", "y='-50'", 340, 670, 600, 80)]
    [InlineData("w='*'", "w='300'", 490, 700, 300, 80)]
    public void In_a_broad_window_a_part_stands_where_its_state_says(string size, string state, float left, float foot, float width, float height)
    {
        var upright = stage_.Stage.ScreenSize;
        var part = stage_.ShowXml($"<object><object name='part' at='top' y='-20' {size} h='80'><state name='broad' {state}/></object></object>")
            .Find("part")!.Frame;
        var before = part.WorldBounds;
        stage_.Stage.Resize(new(1280, 800));
        stage_.Advance(.1);
        Assert.Equal(new Box(left - 640, foot - 400, width, height), part.WorldBounds);
        stage_.Stage.Resize(upright);
        stage_.Advance(.1);
        Assert.Equal(before, part.WorldBounds);
    }

    [Fact]
    public void Texts_by_token_follow_the_language()
    {
        var find = Texts.Find;
        try
        {
            Texts.Find = token => token + " (en)";
            stage_.ShowXml("<text name='t' token='HELLO'/>");
            Assert.Equal("HELLO (en)", stage_.Text("t"));
            Texts.Find = token => token + " (hi)";
            Texts.Refresh();
            Assert.Equal("HELLO (hi)", stage_.Text("t"));
        }
        finally { Texts.Find = find; }
    }

    /// <summary>
    /// The clip starts with its view, without a call to play it. Half way from 0 to 100 is 50, with
    /// a tolerance of 1 for where the steps fall.
    /// </summary>
    [Fact]
    public void A_clip_stands_in_the_view_it_moves()
    {
        var view = stage_.ShowXml("<object><shape name='Dot' w='10' h='10'/><clip name='Go' length='1'><track of='Dot' x='0:0 1:100'/></clip></object>");
        stage_.Advance(.5);
        Assert.Equal(50, view.Find("Dot")!.Frame.AnchoredPosition.X, 1f);
        Assert.True(view.GetComponent<Animator>()!.IsPlaying);
    }

    /// <summary>
    /// The parent lies centred on zero, so its upper right corner is (500, 250), and -20 and -10
    /// from there give (480, 240). The strip loses 50 on each side: it starts at -500 + 50 = -450
    /// and is 900 wide.
    /// </summary>
    [Fact]
    public void Places_are_held_to_the_parent()
    {
        var view = stage_.ShowXml("""
            <object w="1000" h="500">
              <shape name="corner" at="top-right" pivot="center" x="-20" y="-10" w="100" h="60"/>
              <shape name="inset" margin="10 20 30 40"/>
              <shape name="strip" at="bottom" h="80" margin="50 0"/>
            </object>
            """);
        Box Of(string name) => view.Find(name)!.Frame.WorldBounds;
        Assert.Equal(new Vector2(480, 240), Of("corner").Center);
        Assert.Equal(new Box(-490, -210, 960, 440), Of("inset"));
        Assert.Equal(new Box(-450, -250, 900, 80), Of("strip"));
    }

    /// <summary>
    /// The star takes what the fixed widths leave, 400 - 100 = 300, once the row has laid out its
    /// new child.
    /// </summary>
    [Fact]
    public void A_view_that_code_adds_to_a_row_takes_its_share()
    {
        using var files = new ViewFiles(("Share", "<object w='*' h='50'/>"));
        var row = stage_.ShowXml("<row w='400' h='100'><object w='100' h='50'/></row>");
        var view = Engine.Views.Create("Share", row);
        stage_.Advance(.1);
        Assert.Equal(300, view.Frame.Width);
    }

    /// <summary>
    /// Fail is added first, so Hear is reached only if Refresh carries on after an exception.
    /// Nothing catches here, so an exception that Refresh let out would fail the method too.
    /// </summary>
    [Fact]
    public void A_listener_that_fails_keeps_no_text_from_its_language()
    {
        var heard = 0;
        static void Fail() => throw new InvalidOperationException("on purpose");
        void Hear() => heard++;
        Texts.Changed.Add(Fail);
        Texts.Changed.Add(Hear);
        try { Texts.Refresh(); }
        finally
        {
            Texts.Changed.Remove(Fail);
            Texts.Changed.Remove(Hear);
        }
        Assert.Equal(1, heard);
    }

    /// <summary>
    /// Building a box needs a box inside it, which would go on for ever; it has to end in a
    /// ViewException instead.
    /// </summary>
    [Fact]
    public void A_style_that_contains_itself_is_reported()
    {
        using var files = new ViewFiles(("Styles", "<styles><style name='box' base='object'><object/><box/></style></styles>"));
        Assert.Contains("contains itself", Assert.Throws<ViewException>(() => stage_.ShowXml("<box/>")).Message);
    }
}
