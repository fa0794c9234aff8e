/*
 * Checks the controls of the engine as a player meets them: pointers, buttons, toggles, scroll
 * views, long lists, the keyboard focus, paged strips, drop-downs, sliders and text fields. A test
 * builds a small scene from XML on a TestStage, sends it touches, keys or the wheel, and lets time
 * pass with Advance or Until before it looks at the result. Time must pass where something
 * scrolls, fades or is laid out; a test that looks without it checks that the effect is there at
 * once. What listeners report is collected in a log, whose order is often the point of the test.
 */
using System.Numerics;

namespace Engine.Tests;

public sealed class ControlTests : IDisposable
{
    /// <summary>
    /// xUnit makes a new instance for each test and each row of data, so the stage and the log
    /// begin empty.
    /// </summary>
    private readonly TestStage stage_ = new();
    private readonly List<string> log_ = [];

    public void Dispose() => stage_.Dispose();

    /// <summary>
    /// Writes down the pointer events in the order in which they arrive. The scene's XML names it
    /// as a component.
    /// </summary>
    private sealed class Listener : Component, IPointerDown, IPointerUp, IPointerEnter, IPointerExit, IPointerClick, IPointerHold
    {
        public List<string> Log = [];
        public void OnPointerDown(Touch touch) => Log.Add("down");
        public void OnPointerUp(Touch touch) => Log.Add("up");
        public void OnPointerEnter(Touch touch) => Log.Add("enter");
        public void OnPointerExit(Touch touch) => Log.Add("exit");
        public void OnPointerClick(Touch touch) => Log.Add("click");
        public void OnPointerHold(Touch touch) => Log.Add("hold");
    }

    /// <summary>
    /// The inner shape listens to nothing, so events on it have to reach the listener of its
    /// parent.
    /// </summary>
    private Listener Pad()
    {
        var view = stage_.ShowXml("<object><shape name='pad' component='Listener' w='200' h='200'><shape w='50' h='50'/></shape></object>");
        return view.GetComponentInChildren<Listener>()!;
    }

    [Fact]
    public void A_second_finger_does_nothing_while_anybody_has_asked_for_one_at_a_time()
    {
        var (pad, single) = (Pad(), stage_.Stage.Pointers.SingleTouch);
        // Both fingers are down before the first goes up, so that they really overlap. The second
        // at the end keeps one round of taps apart from the next.
        int Taps()
        {
            pad.Log.Clear();
            for (var finger = 0; finger < 2; finger++) stage_.Stage.Inputs.Down(default, finger);
            stage_.Advance(.1);
            for (var finger = 0; finger < 2; finger++) stage_.Stage.Inputs.Up(default, finger);
            stage_.Advance(1);
            return pad.Log.Count(what => what == "click");
        }

        Assert.Equal(2, Taps());
        // Requests are counted: after two and one release a request is left, and only one finger
        // clicks. The last release lets both click again.
        single.Acquire();
        single.Acquire();
        single.Release();
        Assert.Equal(1, Taps());
        single.Release();
        Assert.Equal(2, Taps());
    }

    [Fact]
    public void A_mouse_is_a_finger()
    {
        var pad = Pad();
        stage_.Stage.Inputs.Move(new(10, 0));
        stage_.Advance(.1);
        // Moving without a press gives no event, not even an enter; a finger has no such state.
        Assert.Empty(pad.Log);
        stage_.Tap("pad");
        Assert.Equal("enter down up click exit", string.Join(' ', pad.Log));

        pad.Log.Clear();
        // The pad reaches 100 from its middle, so a drag by 300 leaves it. The exit comes before
        // the up, and there is no click.
        stage_.Drag(Vector2.Zero, new Vector2(300, 0));
        Assert.Equal("enter down exit up", string.Join(' ', pad.Log));

        pad.Log.Clear();
        stage_.Press("pad");
        // A press of .6 s becomes a hold, and the up that follows it is no click.
        stage_.Advance(.6);
        stage_.Stage.Inputs.Up(default);
        stage_.Advance(.1);
        Assert.Equal("enter down hold up exit", string.Join(' ', pad.Log));
    }

    [Fact]
    public void Only_the_topmost_thing_is_pressed()
    {
        // At the centre the curtain covers the button, though it has no component. The glass
        // catches nothing, and what has the scale 0 has no area to be met.
        stage_.ShowXml("""
            <object>
              <shape name="below" component="Button" w="300" h="300"/>
              <shape name="curtain" w="100" h="100"/>
              <shape name="glass" at="top" w="900" h="100" catchesPointer="false"/>
              <shape name="shrunk to nothing" w="900" h="900" scale="0"/>
            </object>
            """);
        stage_.Find<Button>("below").Clicked += () => log_.Add("below");
        stage_.Tap(Vector2.Zero);
        Assert.Empty(log_);
        // The curtain reaches 50 to the side and the button 150, so at 100 the button is free.
        stage_.Tap(new Vector2(100, 0));
        Assert.Equal(["below"], log_);
        // A tap by name goes to the thing's centre and refuses when something else lies there.
        Assert.Throws<InvalidOperationException>(() => stage_.Tap("below"));
        Assert.Equal(["curtain", "below"], stage_.Stage.Pointers.At(Vector2.Zero).Select(g => g.Object.Name));
    }

    [Fact]
    public void A_button_reacts_only_when_it_and_its_groups_allow_it()
    {
        var view = stage_.ShowXml("<object component='CanvasGroup'><shape name='b' component='Button' w='100' h='100'/></object>");
        var button = stage_.Find<Button>("b");
        // The first listener throws. That is reported once, and the second listener is called all
        // the same: one failure and one entry.
        button.Clicked += () => throw new InvalidOperationException("a listener's own fault");
        button.Clicked += () => log_.Add("second");
        var failures = 0;
        void Count(Exception _) => failures++;
        Log.Failure += Count;
        stage_.Tap("b");
        // Log is static and would keep the handler beyond this test.
        Log.Failure -= Count;
        Assert.Equal((1, 1), (failures, log_.Count));

        // The group's switch shows in the button's state at once, without a frame between. The tap
        // after it must leave the log as it was.
        view.GetComponent<CanvasGroup>()!.Interactable = false;
        Assert.Equal(SelectionState.Disabled, button.State);
        stage_.Tap("b");
        view.GetComponent<CanvasGroup>()!.Interactable = true;
        // The button can be pressed again here, so only the missing listeners keep the log at one
        // entry.
        button.RemoveListeners();
        stage_.Tap("b");
        Assert.Single(log_);
    }

    [Fact]
    public void One_toggle_of_a_group_is_on()
    {
        var view = stage_.ShowXml("<row component='ToggleGroup'><shape name='a' component='Toggle' isOn='true' w='90' h='90'/><shape name='b' component='Toggle' w='90' h='90'/></row>");
        var (a, b) = (stage_.Find<Toggle>("a"), stage_.Find<Toggle>("b"));
        a.Changed += on => log_.Add("a " + on);
        b.Changed += on => log_.Add("b " + on);
        // The toggle that was on reports first, then the new one. The second tap on b reports
        // nothing: a tap can't leave the group with none on.
        stage_.Tap("b");
        stage_.Tap("b");
        Assert.Equal(["a False", "b True"], log_);
        // The silent way tells no listener, but the group still takes notice and has a as the
        // selected one.
        a.SetSilently(true);
        Assert.Equal(2, log_.Count);
        Assert.Equal(a, view.GetComponent<ToggleGroup>()!.Selected);
    }

    /// <summary>
    /// The outer content is 200 + 1000 high in a view of 400, so the outer offset ends at 800. The
    /// inner strip is 900 wide in 400 and moves sideways only, up to 500.
    /// </summary>
    private const string Scroller = """
        <scrollView name="outer" component="TouchArea" w="400" h="400">
          <column id="Content" at="top" w="*">
            <scrollView name="inner" component="TouchArea" horizontal="true" vertical="false" w="*" h="200"><row id="Content" at="left" h="*"><shape w="900" h="*"/></row></scrollView>
            <shape w="*" h="1000"/>
          </column>
        </scrollView>
        """;

    [Fact]
    public void Drags_go_to_the_scroll_view_that_moves_that_way()
    {
        stage_.ShowXml(Scroller);
        var (outer, inner) = (stage_.Find<ScrollView>("outer"), stage_.Find<ScrollView>("inner"));
        // Both drags begin on the inner strip. This one goes mostly to the left and is the
        // strip's; the few units upwards must not move the page.
        stage_.Drag(new Vector2(0, 100), new Vector2(-200, 10));
        Assert.True(inner.Offset.X > 100 && outer.Offset.Y == 0, $"{inner.Offset} {outer.Offset}");
        var before = inner.Offset;
        // Mostly upwards, so it is the page's though the strip lies under the finger.
        stage_.Drag(new Vector2(0, 100), new Vector2(10, 200));
        Assert.True(outer.Offset.Y > 100, $"{outer.Offset}");
        stage_.Until(() => !inner.IsMoving);
        // The strip may have rolled on from the first drag, but the second must not have pulled it
        // back.
        Assert.True(inner.Offset.X >= before.X);
    }

    [Theory]
    [InlineData(ScrollEnds.Springs)]
    [InlineData(ScrollEnds.Stops)]
    public void A_scroll_view_comes_to_rest_within_its_content(ScrollEnds ends)
    {
        stage_.ShowXml(Scroller);
        var view = stage_.Find<ScrollView>("outer");
        view.Ends = ends;
        // The normalized position is 1 at the top and 0 at the bottom, against the direction of
        // the offset.
        Assert.Equal(1, view.NormalizedPosition.Y);
        // 250 in .1 s is a throw: the view goes on after the release, so it has to rest beyond 300
        // and at most at 800.
        stage_.Drag(new Vector2(0, -100), new Vector2(0, 250), .1);
        Assert.True(view.Velocity.Y > 300, $"{view.Velocity}");
        stage_.Until(() => !view.IsMoving, 10);
        Assert.InRange(view.Offset.Y, 300, 800);

        // Pulls far beyond the top. Whether the view springs back or stops there, it must end at
        // 0.
        stage_.Drag(new Vector2(0, 150), new Vector2(0, -900), .1);
        stage_.Until(() => !view.IsMoving, 10);
        stage_.Advance(1);
        Assert.Equal(0, view.Offset.Y, .01f);
        view.NormalizedPosition = new(0, 0);
        Assert.Equal(800, view.Offset.Y, .01f);
        // The strip is the first thing in the content, so scrolling to it ends at 0 again. The
        // time given is .3 s, and .4 s pass.
        view.ScrollToTargetObject(view.Object.FindDeep("inner")!, .3f, 0);
        stage_.Advance(.4);
        Assert.Equal(0, view.Offset.Y, .01f);
    }

    [Fact]
    public void A_list_at_its_end_keeps_the_drag_or_the_wheel_that_began_on_it()
    {
        stage_.ShowXml("""
            <scrollView name="page" component="TouchArea" w="400" h="600">
              <column id="Content" at="top" w="400">
                <scrollView name="list" component="TouchArea" w="400" h="300"><shape id="Content" at="top" w="400" h="500"/></scrollView>
                <shape w="400" h="900"/>
              </column>
            </scrollView>
            """);
        // The list can move by 500 - 300 = 200 and the page by 300 + 900 - 600 = 600.
        var (page, list) = (stage_.Find<ScrollView>("page"), stage_.Find<ScrollView>("list"));
        // The list stands at its end. A drag further up could move only the page, and must not.
        list.Offset = new(0, 200);
        stage_.Drag(new Vector2(0, 100), new Vector2(0, 150));
        stage_.Advance(2);
        Assert.Equal((0, 200), (page.Offset.Y, list.Offset.Y));
        // One step of the wheel is worth 160, so the first takes the list from 100 to its end. The
        // other three follow after .1 s each and still belong to the same turn, so the page stays
        // at 0.
        list.Offset = new(0, 100);
        for (var i = 0; i < 4; i++)
        {
            stage_.Stage.Inputs.Wheel(new(0, 100), new(0, -1));
            stage_.Advance(.1);
        }
        stage_.Advance(.5);
        Assert.Equal((0, 200), (page.Offset.Y, list.Offset.Y));
        // A new turn of the wheel is for the page, which then goes on when the list has left the mouse.
        stage_.Stage.Inputs.Wheel(new(0, 100), new(0, -1));
        stage_.Advance(.1);
        // Once the page has gone up by more than 100, the list's lower edge is above the mouse.
        // Turning back is then the page's as well: it returns to 0, and the list keeps its 200.
        stage_.Stage.Inputs.Wheel(new(0, 100), new(0, 2));
        stage_.Advance(.5);
        Assert.Equal((0, 200), (page.Offset.Y, list.Offset.Y));
    }

    [Fact]
    public void The_mouse_shows_what_can_be_pressed()
    {
        stage_.ShowXml("""
            <column spacing="50">
              <shape name="play" component="Button" w="200" h="100" color="#FF0000"><state name="hover" color="#00FF00"/><state name="pressed" color="#0000FF"/></shape>
              <shape name="name" component="TextField" w="200" h="80"><text id="Label"/><shape id="Caret"/></shape>
              <shape name="plain" w="200" h="100"/>
            </column>
            """);
        var play = stage_.Find<Shape>("play");
        // Puts the mouse over the named thing, or takes it away with null, and returns the
        // pointer's shape with the button's colour. A colour is written with its alpha first:
        // #00FF00 becomes #ff00ff00.
        string Over(string? id)
        {
            stage_.Stage.Inputs.Hover(id == null ? null : stage_.Find(id)!.Frame.WorldBounds.Center);
            stage_.Advance(.02);
            return $"{stage_.Stage.Pointers.Shape} {play.Color}";
        }
        Assert.Equal("Hand #ff00ff00", Over("play"));
        Assert.Equal("Text #ffff0000", Over("name"));
        Assert.Equal("Arrow #ffff0000", Over("plain"));
        Over("play");
        // The pressed colour replaces the hover colour, and after the release the mouse is still
        // over the button, so hover is back.
        stage_.Press("play");
        Assert.Equal("#ff0000ff", play.Color.ToString());
        stage_.Stage.Inputs.Up(play.Frame.WorldBounds.Center);
        stage_.Advance(.02);
        Assert.Equal("#ff00ff00", play.Color.ToString());
        // A button that can't be pressed shows the arrow and its plain colour, even with the mouse
        // on it.
        play.GetComponent<Button>()!.Interactable = false;
        stage_.Advance(.02);
        Assert.Equal("Arrow #ffff0000", Over("play"));
        play.GetComponent<Button>()!.Interactable = true;
        // What opens over a mouse at rest takes it.
        stage_.ShowXml("<shape component='Button TouchCatcher'/>");
        // The mouse hasn't moved since. The button below must lose its hover colour only because
        // something new lies over it.
        stage_.Advance(.2);
        Assert.Equal(("#ffff0000", PointerShape.Arrow), (play.Color.ToString(), stage_.Stage.Pointers.Shape));
        Assert.Equal("Arrow #ffff0000", Over(null));
    }

    /// <summary>
    /// Five rows of 100 fill the view of 500 exactly.
    /// </summary>
    private CellList Rows()
    {
        stage_.ShowXml("""
            <scrollView component="TouchArea RectMask" w="400" h="500">
              <cellList id="Content" at="top" w="*" h="1" spacing="0"><template id="Cell"><text w="400" h="100"/></template></cellList>
            </scrollView>
            """);
        var list = stage_.Find<CellList>("Content");
        list.Fill = (i, cell) => cell.GetComponent<Label>()!.Text = $"row {i}";
        return list;
    }

    [Fact]
    public void A_long_list_has_cells_only_for_what_is_in_sight()
    {
        var list = Rows();
        // Two rows take 150 together, so 1000 rows are 75000 high. Row 6 begins at 450 and is the
        // last that shows within 500.
        list.LengthOf = i => i % 2 == 0 ? 100 : 50;
        // The docked row is shown though its own place is far below.
        list.Docked = 500;
        list.Count = 1000;
        stage_.Advance(.1);
        Assert.Equal(["row 0", "row 1", "row 2", "row 3", "row 4", "row 5", "row 6", "row 500"], stage_.Texts);
        Assert.Equal(75000, list.Frame.Height);

        list.ScrollTo(600, .2f);
        stage_.Advance(.3);
        Assert.Equal(600, list.Visible.First().Index);
        Assert.Contains("row 500", stage_.Texts);
        // Row 500 is now in sight at its own place, directly behind 499. It must not be there a
        // second time as the docked one.
        list.ScrollTo(499);
        Assert.Equal(500, list.Visible.ElementAt(1).Index);
        Assert.Single(stage_.Texts, "row 500");
        // Cells are used again: after jumps over hundreds of rows there are no more than the view
        // needs and a few.
        Assert.InRange(list.Object.Children.Count, 8, 14);

        list.Fill = (i, cell) => cell.GetComponent<Label>()!.Text = $"new {i}";
        // Refresh fills the cells in sight at once, without time passing.
        list.Refresh();
        Assert.Contains("new 499", stage_.Texts);
        // With one row left the docked index 500 lies outside the list, and no cell may remain for
        // it.
        list.Count = 1;
        stage_.Advance(1);
        Assert.Equal(["new 0"], stage_.Texts);
    }

    [Fact]
    public void A_list_runs_sideways_in_a_view_that_does_and_rolls_at_a_speed()
    {
        stage_.ShowXml("""
            <scrollView component="TouchArea RectMask" horizontal="true" vertical="false" w="450" h="210">
              <cellList id="Content" at="left" w="1" h="*" columns="2" spacing="10"><template id="Cell"><text w="90" h="50"/></template></cellList>
            </scrollView>
            """);
        var list = stage_.Find<CellList>("Content");
        list.Fill = (i, cell) => cell.GetComponent<Label>()!.Text = $"{i}";
        list.Count = 100;
        stage_.Advance(.1);
        // In a list that runs sideways, columns are the cells standing above one another. 100
        // items make 50 steps of 90 + 10, less the last gap: 4990.
        Assert.Equal(4990, list.Frame.Width);
        // The view of 450 shows five steps, the last one cut, with two cells each.
        Assert.Equal(10, list.Visible.Count());
        var (first, second, third) = (list.Visible.ElementAt(0).Cell.Frame, list.Visible.ElementAt(1).Cell.Frame, list.Visible.ElementAt(2).Cell.Frame);
        // Two cells share the height of 210 less a gap of 10, so each is 100 high whatever the
        // template says. The second stands 110 below the first, the third 100 to the right.
        Assert.Equal(new Vector2(90, 100), first.Size);
        Assert.Equal((new Vector2(0, -110), new Vector2(100, 0)), (second.Position - first.Position, third.Position - first.Position));

        // Item 40 is at step 20, thus at 2000. At 1000 a second the list is halfway after one
        // second, and after 2.1 it stands there and goes no further.
        list.ScrollAtSpeed(40, 1000);
        stage_.Advance(1);
        Assert.Equal(1000, list.View.Offset.X, 20f);
        stage_.Advance(1.1);
        Assert.Equal((2000, 40), (list.View.Offset.X, list.Visible.First().Index));
    }

    /// <summary>Shows a list of buttons that log their items; capitals are headings, in which keys find nothing.</summary>
    /// <param name="sold">An item that can't be pressed once the list was filled anew.</param>
    private Action<string> Items(char sold = ' ')
    {
        stage_.ShowXml("""
            <scrollView component="TouchArea RectMask" w="400" h="500">
              <cellList id="Content" at="top" w="*" h="1" spacing="0"><template id="Cell"><shape component="Button" w="400" h="100"><text/></shape></template></cellList>
            </scrollView>
            """);
        var (list, items, times) = (stage_.Find<CellList>("Content"), "", 0);
        // ItemOf tells the list which item a row shows, so that it can recognise an item after the
        // rows have changed.
        list.ItemOf = index => items[index];
        list.Fill = (index, cell) =>
        {
            var (button, item) = (cell.GetComponent<Button>()!, $"{items[index]}");
            // The count of fillings is 1 in the first and 2 in the second, so the sold item can be
            // pressed at first and no longer afterwards.
            button.Interactable = char.IsLower(items[index]) && (items[index] != sold || times < 2);
            // Cells are filled again for other rows; without this a click would also log the item
            // that was there before.
            button.RemoveListeners();
            button.Clicked += () => log_.Add(item);
            cell.GetComponentInChildren<Label>()!.Text = item;
        };
        // The items are set before the count, as setting the count can fill cells and Fill reads
        // the items by index.
        return now =>
        {
            (items, times, list.Count) = (now, times + 1, now.Length);
            stage_.Advance(.1);
        };
    }

    [Theory]
    [InlineData("abcd", "abcde", 0)]
    // A row above a heading has a cell, too.
    [InlineData("abCdefghij", "abCdefghijk", 250)]
    public void A_tap_reaches_its_row_although_the_list_is_filled_anew_under_the_finger(string before, string after, float offset)
    {
        var show = Items();
        show(before);
        stage_.Find<CellList>("Content").View.Offset = new(0, offset);
        stage_.Advance(.1);
        // The second row in sight: b with the offset 0; with 250 it is row 3, a d, below the cut
        // heading C.
        var place = stage_.Find<CellList>("Content").Visible.ElementAt(1).Cell.Frame.Position;
        stage_.Stage.Inputs.Down(place);
        stage_.Advance(.05);
        // The list is filled between down and up. The click must still come, once, and for the
        // item that was under the finger.
        show(after);
        stage_.Stage.Inputs.Up(place);
        stage_.Advance(.05);
        Assert.Equal([$"{before[(int)offset / 100 + 1]}"], log_);
    }

    [Fact]
    public void The_focus_stays_with_an_item_that_came_when_cells_were_filled_where_they_are()
    {
        stage_.ShowXml("""
            <scrollView component="TouchArea RectMask" w="400" h="500">
              <cellList id="Content" at="top" w="*" h="1" spacing="0"><template id="Cell"><shape component="Button" w="400" h="100"><text/></shape></template></cellList>
            </scrollView>
            """);
        var (list, items) = (stage_.Find<CellList>("Content"), "abcd");
        (list.ItemOf, list.Fill) = (index => items[index], (index, cell) => cell.GetComponentInChildren<Label>()!.Text = $"{items[index]}");
        list.Count = 4;
        stage_.Advance(.1);
        // The cells stay where they are and only get other items, so the list must also note that
        // its cells now stand for e to h.
        items = "efgh";
        list.Refresh();
        // Two steps lead to f. The x in front then moves it from row 1 to row 2, and the focus has
        // to go along.
        for (var i = 0; i < 2; i++) stage_.Press(Key.Tab);
        (items, list.Count) = ("xefgh", 5);
        stage_.Advance(.1);
        Assert.Equal("f", (stage_.Stage.Pointers.Focus as Control)?.Object.GetComponentInChildren<Label>()!.Text);
    }

    [Fact]
    public void The_focus_stays_with_an_item_that_changes_places_and_loses_its_button()
    {
        stage_.ShowXml("""
            <scrollView component="TouchArea RectMask" w="400" h="500">
              <cellList id="Content" at="top" w="*" h="1" spacing="0"><template id="Cell">
                <shape component="Button" w="400" h="100"><text/><shape name="use" component="Button" at="right" w="100" h="50"/></shape>
              </template></cellList>
            </scrollView>
            """);
        var (list, items) = (stage_.Find<CellList>("Content"), "Abcd");
        // Capital and small letter are the same item, so an item that comes into use is still
        // recognised.
        list.ItemOf = index => char.ToLower(items[index]);
        list.Fill = (index, cell) =>
        {
            cell.GetComponentInChildren<Label>()!.Text = $"{items[index]}";
            // What is in use is a capital.
            cell.FindDeep("use")!.SetActive(char.IsLower(items[index]));
        };
        list.Count = 4;
        stage_.Advance(.1);
        // A has no inner button, so the five stops are A, b, its button, c and its button.
        for (var i = 0; i < 5; i++) stage_.Press(Key.Tab);
        // Names what has the focus: the row's letter, with \"use\" behind it when it is the inner
        // button.
        string? Focused() => (stage_.Stage.Pointers.Focus as Control)?.Object switch
        {
            { Name: "use" } use => use.Parent!.GetComponentInChildren<Label>()!.Text + " use",
            var cell => cell?.GetComponentInChildren<Label>()!.Text,
        };
        Assert.Equal("c use", Focused());
        // c goes to the top and loses its inner button. The focus then falls to the row itself,
        // and Tab goes on from there to a.
        items = "Cabd";
        list.Refresh();
        stage_.Advance(.1);
        Assert.Equal("C", Focused());
        stage_.Press(Key.Tab);
        Assert.Equal("a", Focused());
        Assert.Equal(["C", "a", "b", "d"], stage_.Texts);
    }

    [Fact]
    public void No_other_item_gets_the_focus_of_one_that_goes_out_of_sight()
    {
        stage_.ShowXml("""
            <scrollView component="TouchArea RectMask" w="400" h="300">
              <cellList id="Content" at="top" w="*" h="1" spacing="0"><template id="Cell"><shape component="Button" w="400" h="100"><text/></shape></template></cellList>
            </scrollView>
            """);
        var (list, items) = (stage_.Find<CellList>("Content"), "abcdefghijkl");
        (list.ItemOf, list.Fill) = (index => items[index], (index, cell) => cell.GetComponentInChildren<Label>()!.Text = $"{items[index]}");
        list.Count = items.Length;
        stage_.Advance(.1);
        // Three rows fit. Ten steps bring the list down to j, with time for each to scroll.
        for (var i = 0; i < 10; i++)
        {
            stage_.Press(Key.Tab);
            stage_.Advance(.5);
        }
        Assert.Equal("j", (stage_.Stage.Pointers.Focus as Control)?.Object.GetComponentInChildren<Label>()!.Text);
        // j goes to the top, out of sight, while the list stays where it is. The cell that had the
        // focus now shows another item, so nothing may keep it.
        items = "jabcdefghikl";
        list.Refresh();
        stage_.Advance(.1);
        Assert.Null(stage_.Stage.Pointers.Focus);
    }

    [Fact]
    public void A_list_that_has_become_narrower_can_be_filled_again_at_once()
    {
        stage_.ShowXml("""
            <scrollView component="TouchArea RectMask" w="800" h="500">
              <cellList id="Content" at="top" w="*" h="1" spacing="0" leastWidth="200"><template id="Cell"><shape w="200" h="100"><text/></shape></template></cellList>
            </scrollView>
            """);
        var list = stage_.Find<CellList>("Content");
        list.Fill = (index, cell) => cell.GetComponentInChildren<Label>()!.Text = $"{index}";
        list.Count = 8;
        stage_.Advance(.1);
        // At 800 there are four cells beside one another, at 400 only two. The eight items then
        // need four rows of 100, which the view still shows, and each must be there exactly once.
        list.View.Frame.Width = 400;
        list.Refresh();
        stage_.Advance(.1);
        Assert.Equal(["0", "1", "2", "3", "4", "5", "6", "7"], stage_.Texts);
    }

    [Theory]
    [InlineData("abcdefgh", "cd")]
    [InlineData("abcdefghi", "cd")]
    [InlineData("xabcdefgh", "cd")]
    [InlineData("edcba", "cb")]
    [InlineData("abXcd", "cd")]
    // It's gone.
    [InlineData("abde", "a")]
    // Keys go on from there all the same.
    [InlineData("abcd", "d", 'c')]
    public void A_list_that_is_filled_anew_leaves_the_focus_with_its_item(string after, string pressed, char sold = ' ')
    {
        var show = Items(sold);
        show("abcdefgh");
        // Three steps put the focus on c. After the list is filled anew, Enter tells where the
        // focus is, and a further step shows where the keys go on.
        for (var i = 0; i < 3; i++) stage_.Press(Key.Tab);
        // In \"edcba\" c is followed by b, and in \"abXcd\" the heading does no harm. In \"abde\"
        // c is missing: Enter presses nothing and Tab begins at a. A sold c can't be pressed, but
        // Tab goes on from it to d.
        show(after);
        stage_.Press(Key.Enter);
        stage_.Press(Key.Tab);
        stage_.Press(Key.Enter);
        Assert.Equal(pressed, string.Concat(log_));
    }

    [Theory]
    [InlineData(190, 2)]
    [InlineData(220, 1)]
    public void As_many_cells_stand_beside_one_another_as_have_room(int leastWidth, int columns)
    {
        var list = Rows();
        list.LeastWidth = leastWidth;
        list.Count = 10;
        stage_.Advance(.1);
        // Two cells of at least 190 fit into 400, but only one of 220. Ten rows of 100 become five
        // with two columns, and the cells share the whole width.
        Assert.Equal((columns, 1000f / columns), (list.Columns, list.Frame.Height));
        Assert.Equal(400f / columns, list.Visible.First().Cell.Frame.Width);
    }

    [Fact]
    public void Tab_goes_round_the_controls_that_can_be_reached()
    {
        stage_.ShowXml("""
            <column>
              <shape name="a" component="Button" w="200" h="90"/>
              <shape name="off" component="Button" interactable="false" w="200" h="90"/>
              <object><shape name="covered" component="Button" w="200" h="90"/><shape w="200" h="90"/></object>
              <shape name="b" component="Toggle" w="200" h="90"/>
              <scrollView name="view" component="TouchArea RectMask" w="400" h="200">
                  <column id="Content" at="top" w="*"><shape w="200" h="500"/><shape name="far" component="Button" w="200" h="90"/></column></scrollView>
            </column>
            """);
        stage_.Find<Button>("a").Clicked += () => log_.Add("a");
        stage_.Find<Toggle>("b").Changed += on => log_.Add($"b {on}");
        stage_.Find<Button>("far").Clicked += () => log_.Add("far");
        // The way is a, b, far and a again: what is switched off or covered by a shape is passed
        // over. Space works as Enter does, here on the toggle.
        for (var i = 0; i < 4; i++)
        {
            stage_.Press(Key.Tab);
            stage_.Press(i == 1 ? Key.Space : Key.Enter);
        }
        Assert.Equal(["a", "b True", "far", "a"], log_);
        stage_.Advance(.3);
        // The content is 500 + 90 high in a view of 200, so the last button shows fully only at
        // the end, 390.
        Assert.Equal(390, stage_.Find<ScrollView>("view").Offset.Y, 1f);
        stage_.Press(Key.Tab, shift: true);
        Assert.True(stage_.Find<Button>("far").HasFocus);
        // A hidden control keeps no key: the log has the same four entries after Enter.
        stage_.Find("far")!.SetActive(false);
        stage_.Press(Key.Enter);
        Assert.Equal(4, log_.Count);
    }

    [Fact]
    public void Tab_finds_a_row_below_the_edge_of_its_page_but_nothing_outside_the_window()
    {
        // The button above stands beyond the window's top, and the centre of the one beside lies
        // 100 outside its right edge. The row is 900 down in its page, yet scrolling can bring it
        // into sight, so the keys stop there only.
        stage_.ShowXml("""
            <object w="*" h="*">
              <shape name="above" component="Button" at="top" y="200" w="200" h="90"/>
              <shape name="beside" component="Button" at="right" x="300" w="400" h="90"/>
              <scrollView name="page" component="TouchArea RectMask" w="400" h="400">
                <column id="Content" at="top" w="*">
                  <shape w="*" h="900"/>
                  <scrollView name="row" component="TouchArea RectMask" horizontal="true" vertical="false" w="*" h="200">
                    <row id="Content" at="left" h="*"><shape name="first" component="Button" w="300" h="*"/><shape name="second" component="Button" w="300" h="*"/></row>
                  </scrollView>
                  <shape w="*" h="900"/>
                </column>
              </scrollView>
            </object>
            """);
        // The first step has to scroll the page, the second also the row, as two buttons of 300
        // don't fit into 400. The third goes round to the first again.
        foreach (var name in new[] { "first", "second", "first" })
        {
            stage_.Press(Key.Tab);
            stage_.Advance(.3);
            var button = stage_.Find<Button>(name);
            Assert.True(button.HasFocus);
            Assert.Equal(button.Object, stage_.Stage.Pointers.TargetAt(button.Frame.WorldBounds.Center));
        }
    }

    [Fact]
    public void The_ring_ends_where_its_list_does()
    {
        stage_.ShowXml("""
            <scrollView name="view" component="TouchArea RectMask" w="400" h="500">
              <column id="Content" at="top" w="*"><shape name="top" component="Button" w="*" h="200"/><shape w="*" h="900"/></column>
            </scrollView>
            """);
        stage_.Press(Key.Tab);
        var (view, ring) = (stage_.Find<ScrollView>("view"), stage_.Find("FocusRing")!);
        // The ring stands 10 out on each side of the button of 200.
        Assert.Equal(220, ring.Frame.Height);
        view.Offset = new(0, 150);
        stage_.Advance(.1);
        // With 150 scrolled away, 50 of the button are left, and the ring is 50 + 20 high. Its top
        // is 10 above the view's edge at 250.
        Assert.Equal((70, 260), (ring.Frame.Height, ring.Frame.WorldBounds.Top));
        view.Offset = new(0, 300);
        stage_.Advance(.1);
        // At 300 the whole button is out of sight and the ring goes. It comes back with the
        // button, so the focus has stayed there.
        Assert.False(ring.GetComponent<Shape>()!.IsRunning);
        view.Offset = default;
        stage_.Advance(.1);
        Assert.True(ring.GetComponent<Shape>()!.IsRunning);
    }

    [Fact]
    public void What_a_popup_covers_takes_no_keys_and_has_the_focus_again_afterwards()
    {
        stage_.ShowXml("""
            <object w="*" h="*">
              <shape name="opener" component="Button" at="center" w="200" h="90"/>
              <shape name="popup" component="Button" w="*" h="*"/>
            </object>
            """);
        var popup = stage_.Find("popup")!;
        popup.SetActive(false);
        stage_.Find<Button>("opener").Clicked += () => { log_.Add("open"); popup.SetActive(true); };
        stage_.Press(Key.Tab);
        stage_.Press(Key.Enter);
        stage_.Advance(.1);
        // The opener still has the focus, but the popup covers it: this Enter must not open
        // anything again.
        stage_.Press(Key.Enter);
        var ring = stage_.Find("FocusRing")!.GetComponent<Shape>()!;
        Assert.False(ring.IsRunning);
        popup.SetActive(false);
        stage_.Advance(.1);
        Assert.True(ring.IsRunning);
        // With the popup gone the key works without a new Tab, which gives the second entry.
        stage_.Press(Key.Enter);
        Assert.Equal(["open", "open"], log_);
    }

    /// <param name="building">Seconds that the first half's work takes.</param>
    [Theory, InlineData(0), InlineData(.8)]
    public void A_double_click_is_not_for_what_its_first_half_brought_there(double building)
    {
        stage_.ShowXml("""
            <object w="*" h="*">
              <shape name="opener" component="Button" at="center" w="200" h="90"/>
              <shape name="shade" component="Button" w="*" h="*"/>
            </object>
            """);
        var shade = stage_.Find("shade")!;
        shade.SetActive(false);
        stage_.Find<Button>("opener").Clicked += () => shade.SetActive(true);
        shade.GetComponent<Button>()!.Clicked += () => shade.SetActive(false);
        stage_.Tap("opener");
        // One long frame, as when building the shade keeps the program busy. The second tap
        // follows right after it and must not close the shade, even with .8 s gone by.
        stage_.Stage.Step(building);
        stage_.Tap(default(Vector2));
        Assert.True(shade.IsActive);
        // After a pause without such work a tap is meant for the shade and closes it.
        stage_.Advance(.4);
        stage_.Tap(default(Vector2));
        Assert.False(shade.IsActive);
    }

    /// <param name="work">What a press leads to: an answer that is there at once, something that opens and closes, or just a step further.</param>
    /// <param name="expected">How many presses have counted after five quick ones, and one more later.</param>
    [Theory]
    [InlineData("answer", 1, 2)]
    [InlineData("opens", 1, 2)]
    [InlineData("steps", 5, 6)]
    public void Presses_in_one_go_are_one_where_the_next_would_pay_again_or_take_back(string work, params int[] expected)
    {
        // takesBack marks a button whose next press would undo the first. With \"answer\" the
        // listener itself switches the button off, which shows that the press was dealt with.
        stage_.ShowXml($"""<shape name="button" component="Button" takesBack="{(work == "opens" ? "true" : "false")}" w="200" h="90"/>""");
        var (button, presses) = (stage_.Find<Button>("button"), 0);
        button.Clicked += () =>
        {
            presses++;
            button.Interactable = work != "answer";
        };
        // The button is switched on again after each press, so that it isn't the switch that holds
        // back the next one. The presses are .06 s apart.
        void Press(Action press)
        {
            press();
            button.Interactable = true;
            stage_.Advance(.06);
        }
        for (var i = 0; i < 5; i++) Press(() => stage_.Tap("button"));
        Assert.Equal(expected[0], presses);
        // The pause ends the series, so one more press counts in all cases: 1 + 1 or 5 + 1.
        stage_.Advance(.4);
        Press(() => stage_.Tap("button"));
        Assert.Equal(expected[1], presses);

        // By the keyboard it's the same.
        stage_.Advance(.4);
        button.Focus();
        for (var i = 0; i < 5; i++) Press(() => stage_.Press(Key.Enter));
        // The earlier presses are expected[1] in number, and five quick Enters add expected[0]: 1
        // + 2 = 3, or 5 + 6 = 11.
        Assert.Equal(expected[0] + expected[1], presses);
    }

    [Fact]
    public void A_control_shows_its_state_by_a_tint_or_other_art()
    {
        stage_.ShowXml("""
            <row>
              <shape name="tinted" component="Button UIComponent" color="#80FF00" colors="#FFFFFF #FFFFFF #808080 #FFFFFF #FFFFFF80" w="100" h="100"/>
              <picture name="swapped" component="Button UIComponent" transition="spriteSwap" spriteState="|Art/gem||Art/cash" art="Art/coin" w="100" h="100"/>
            </row>
            """);
        var (tinted, swapped) = (stage_.Find<Shape>("tinted"), stage_.Find<Picture>("swapped"));
        stage_.Press("tinted");
        // The tint fades in, so it isn't there directly after the press. Then #80FF00 times
        // #808080 gives #408000.
        Assert.NotEqual("#ff408000", tinted.Color.ToString());
        stage_.Advance(.2);
        Assert.Equal("#ff408000", tinted.Color.ToString());
        stage_.Stage.Inputs.Up(default);
        stage_.Advance(.2);
        Assert.Equal("#ff80ff00", tinted.Color.ToString());
        // The last tint is for what is switched off and halves the alpha only. The picture takes
        // the last of its four arts instead.
        tinted.GetComponent<Button>()!.Interactable = swapped.GetComponent<Button>()!.Interactable = false;
        stage_.Advance(.2);
        Assert.Equal(("#8080ff00", "Art/cash"), (tinted.Color.ToString(), swapped.Art));
        // Art is changed at once, without a fade, so no time has to pass here.
        swapped.GetComponent<Button>()!.Interactable = true;
        Assert.Equal("Art/coin", swapped.Art);
    }

    [Fact]
    public void A_card_gives_way_while_it_is_pressed()
    {
        var card = stage_.ShowXml("<shape name=\"card\" component=\"ScalableButton\" scale=\".8\" w=\"100\" h=\"100\"/>").Frame;
        stage_.Press("card");
        // Pressed, the card has nine tenths of its own scale: .8 becomes .72.
        Assert.Equal(.72f, card.Scale.X, .001f);
        stage_.Stage.Inputs.Up(default);
        stage_.Advance(.1);
        Assert.Equal(.8f, card.Scale.X, .001f);
        stage_.Press("card");
        // Something else sets the scale during the press. The release must leave it at .5 and not
        // bring back the scale from before.
        card.Scale = new(.5f);
        stage_.Stage.Inputs.Up(default);
        stage_.Advance(.1);
        Assert.Equal(.5f, card.Scale.X, .001f);
    }

    [Fact]
    public void What_stands_on_a_control_follows_its_state()
    {
        // The first shape follows the card though a plain object stands between them. The second
        // has its own say and stays white.
        stage_.ShowXml("""
            <shape name="card" component="Button UIComponent" w="200" h="200">
              <object><shape name="follows" component="UIComponent" color="#FFFFFF" colors="#FFFFFF #FFFFFF #FFFFFF #FFFFFF #808080"/></object>
              <shape name="stays" component="UIComponent" overRideParentState="true" color="#FFFFFF" colors="#FFFFFF #FFFFFF #FFFFFF #FFFFFF #808080"/>
            </shape>
            """);
        stage_.Find<Button>("card").Interactable = false;
        stage_.Advance(.2);
        Assert.Equal(("#ff808080", "#ffffffff"), (stage_.Find<Shape>("follows").Color.ToString(), stage_.Find<Shape>("stays").Color.ToString()));
    }

    [Fact]
    public void Pages_snap_and_go_round()
    {
        stage_.ShowXml("<bannerScrollSnapPooled name='p' component='TouchArea' enableInfiniteScroll='true' useHardSwipe='true' w='400' h='200'>"
            + "<template id='Cell'><text w='400' h='200'/></template></bannerScrollSnapPooled>");
        var pager = stage_.Find<BannerScrollSnapPooled>("p");
        pager.OnSelectionPageChangedEvent += page => log_.Add($"{page}");
        pager.OnSelectionChangeEndEvent += page => log_.Add($"at {page}");
        // The pages are filled without a report of a page change: the log begins only with the
        // drag.
        pager.InitPooled(3, (cell, i) => cell.GetComponent<Label>()!.Text = $"{i}");
        // A quick swipe to the right goes to the page before, and from 0 that is the last one, 2.
        stage_.Drag("p", new(120, 0), .1);
        stage_.Until(() => !pager.IsMoving);
        Assert.Equal((2, "2"), (pager.CurrentPage, pager.GetCellForPage(2)!.GetComponent<Label>()!.Text));
        // 30 in a whole second is too little to turn the page. It snaps back, which is reported as
        // an end but not as a change.
        stage_.Drag("p", new(30, 0), 1);
        stage_.Until(() => !pager.IsMoving);
        Assert.Equal(2, pager.CurrentPage);
        // Both turns are reported at once, from 2 round to 0 and on to 1. The ends aren't in the
        // log, as no time has passed.
        pager.NextScreen();
        pager.NextScreen();
        Assert.Equal(["2", "at 2", "at 2", "0", "1"], log_);
    }

    [Fact]
    public void Pages_that_come_into_sight_are_as_large_as_the_others()
    {
        stage_.ShowXml("""
            <bannerScrollSnapPooled name="pages" sideScale=".8" w="400" h="400"><template id="Cell"><shape w="300" h="300"/></template></bannerScrollSnapPooled>
            """);
        var pages = stage_.Find<BannerScrollSnapPooled>("pages");
        pages.InitPooled(9, static (_, _) => { });
        stage_.Advance(.5);
        // Two pages have stood beside the middle one, and only one does.
        foreach (var page in new[] { 4, 0 })
        {
            pages.CurrentPage = page;
            stage_.Advance(.5);
        }
        // Three pages are in sight now, and none is to be smaller. A cell that stood at the side
        // before must not keep its .8.
        pages.SideScale = 1;
        pages.Frame.Width = 1200;
        stage_.Advance(.5);
        var sizes = new List<float>();
        pages.ForEachLiveCell((cell, _) => sizes.Add(cell.Frame.Scale.X));
        Assert.Equal(3, sizes.Count);
        Assert.All(sizes, size => Assert.Equal(1, size));
    }

    [Theory]
    [InlineData(400)]
    [InlineData(0)]
    public void Pages_without_a_width_turn_one_by_one(int width)
    {
        // The cell has no width and in the second case neither has the strip, so the distance
        // between pages can't be taken from them.
        stage_.ShowXml($"<bannerScrollSnapPooled name='p' enableInfiniteScroll='true' useHardSwipe='true' w='{width}' h='200'><template id='Cell'><object w='0'/></template></bannerScrollSnapPooled>");
        var pager = stage_.Find<BannerScrollSnapPooled>("p");
        pager.InitPooled(3, (_, _) => { });
        pager.NextScreen();
        stage_.Until(() => !pager.IsMoving);
        var places = new List<float>();
        pager.ForEachLiveCell((cell, _) => places.Add(cell.Frame.AnchoredPosition.X));
        // Exactly one page may stand in the middle; pages without any distance would all stand
        // there.
        Assert.Equal((1, 1), (pager.CurrentPage, places.Count(place => place == 0)));
        Assert.InRange(places.Count, 1, 3);
    }

    [Theory]
    [InlineData(1000, 1000, 600)]
    [InlineData(1000, 1300, 500)]
    [InlineData(1000, 1700, 480)]
    public void Pages_stand_as_far_apart_as_the_screen_lets_them(float width, float height, float distance)
    {
        stage_.Stage.Fit(new(width, height));
        stage_.ShowXml("<bannerScrollSnapPooled name='p' pageStep='1.2' pageStepAspectOverrides='Tab5By6 1.5 | Tab4By3 1.25' w='400' h='200'>"
            + "<template id='Cell'><object w='400'/></template></bannerScrollSnapPooled>");
        var pager = stage_.Find<BannerScrollSnapPooled>("p");
        pager.InitPooled(2, (_, _) => { });
        // The look comes during the turn, while both pages have a cell and their distance can be
        // measured.
        pager.GoToScreen(1);
        stage_.Advance(.05);
        var places = new List<float>();
        pager.ForEachLiveCell((cell, _) => places.Add(cell.Frame.AnchoredPosition.X));
        // The cells are 400 wide. The square screen takes the step 1.5, thus 600; 1000 by 1300
        // takes 1.25, thus 500; the tall one falls back to 1.2, thus 480.
        Assert.Equal(distance, places.Max() - places.Min(), .1);
    }

    /// <summary>
    /// The inner object is 280 wide, which is the room that the text and the caret have.
    /// </summary>
    private TextField Field(string attributes = "")
    {
        stage_.ShowXml($"""
            <shape name="field" component="TextField" w="300" h="80" {attributes}>
              <object w="280"><text id="Label" w="*" h="*"/><text id="Placeholder" text="Name"/><shape id="Caret" at="left" w="4" h="50"/></object>
            </shape>
            """);
        return stage_.Find<TextField>("field");
    }

    [Fact]
    public void A_text_field_edits_like_any_other()
    {
        var field = Field("limit='12'");
        // Nothing is written without the focus, which the tap gives.
        stage_.Type("lost");
        Assert.Equal("", field.Text);
        stage_.Tap("field");
        field.Submitted += text => log_.Add(text);
        stage_.Type("Anna Bell");
        // Marks the last two letters, so that \"ll\" is copied and put in at the front.
        stage_.Press(Key.Left, shift: true);
        stage_.Press(Key.Left, shift: true);
        stage_.Press(Key.C, control: true);
        stage_.Press(Key.Home);
        stage_.Press(Key.V, control: true);
        Assert.Equal("llAnna Bell", field.Text);
        // The caret stands behind the pasted letters: Backspace takes the second l, Delete the A.
        // That leaves nine of the twelve places.
        stage_.Press(Key.Backspace);
        stage_.Press(Key.Delete);
        stage_.Type("😀xyz");
        // The emoji takes two of the three free places and x the last one; y and z find no room.
        Assert.Equal("l😀xnna Bell"[..12], field.Text);
        stage_.Press(Key.Home);
        stage_.Press(Key.Right);
        // Delete takes the emoji as a whole, not one half of it.
        stage_.Press(Key.Delete);
        Assert.Equal("lxnna Bell", field.Text);
        stage_.Press(Key.Enter);
        stage_.Press(Key.Escape);
        // After Enter and Escape the field no longer writes, and the text was handed in only once.
        stage_.Type("after");
        Assert.Equal(["lxnna Bell"], log_);
    }

    [Fact]
    public void Text_that_runs_to_the_left_is_written_and_marked_that_way()
    {
        var field = Field("");
        field.Focus();
        // Longer than the field: what is being written stays in sight.
        stage_.Type("مرحبا بالعالم الجميل الذي نلعب فيه كل يوم");
        Assert.InRange(field.Caret.AnchoredPosition.X, 0, 20);
        // The beginning of such a text is at the right, so Home takes the caret there, near 280.
        stage_.Press(Key.Home);
        Assert.InRange(field.Caret.AnchoredPosition.X, 260, 280);
        // The left key goes forward in this text and marks its first two letters, which the typed
        // text then replaces.
        stage_.Press(Key.Left, shift: true);
        stage_.Press(Key.Left, shift: true);
        stage_.Type("X ");
        Assert.StartsWith("X حبا", field.Text);
        // Two words one way in a text that runs the other way are two stretches.
        field.Text = "ab مرحبا cd";
        // The first part reaches from b into the Arabic word and falls into two stretches; the
        // second stays within one direction.
        Assert.Equal([2, 1], new[] { (1, 5), (0, 3) }.Select(part => field.Label.Stretches(part.Item1, part.Item2).Count()));
    }

    [Theory]
    [InlineData("👍🏽", "")]
    [InlineData("👨‍👩‍👧", "")]
    [InlineData("🇩🇪", "")]
    [InlineData("e\u0301", "e")]
    public void An_emoji_is_one_letter_and_marks_go_one_by_one(string letter, string rest)
    {
        var field = Field("");
        field.Focus();
        stage_.Type("a" + letter);
        // One step to the left has to pass the whole letter, however many characters it has;
        // otherwise b would land inside it.
        stage_.Press(Key.Left);
        stage_.Type("b");
        Assert.Equal("ab" + letter, field.Text);
        stage_.Press(Key.End);
        // Backspace takes an emoji with all its parts, but from a letter with an accent only the
        // accent.
        stage_.Press(Key.Backspace);
        Assert.Equal("ab" + rest, field.Text);
    }

    [Fact]
    public void Lines_are_gone_through_by_the_keys()
    {
        var field = Field("hasLines='true'");
        field.Focus();
        stage_.Type("one two");
        stage_.Press(Key.Enter);
        stage_.Type("three");
        // Both carets stand behind five letters, so going up from the end of \"three\" leads to
        // behind \"one t\".
        stage_.Press(Key.Up);
        stage_.Type("!");
        stage_.Press(Key.Down);
        // Home and End go to the ends of the whole text, not of the line: the x that follows
        // replaces both lines.
        stage_.Press(Key.Home);
        stage_.Press(Key.End, shift: true);
        Assert.Equal("one t!wo\nthree", field.Text);
        stage_.Type("x");
        Assert.Equal("x", field.Text);
    }

    [Theory]
    [InlineData("kind='digits'", "a1b2\n3", "123", "123")]
    [InlineData("kind='password'", "secret", "secret", "••••••")]
    [InlineData("", "<b>x</b>", "<b>x</b>", "<b>x</b>")]
    public void A_text_field_takes_what_it_is_for(string attributes, string typed, string text, string shown)
    {
        // Digits drop letters and the line break; a password is kept as typed and shown as six
        // dots; markup stays plain text, so a player can't format anything by it.
        var field = Field(attributes);
        field.Focus();
        stage_.Type(typed);
        Assert.Equal((text, shown, false), (field.Text, field.Label.Text, field.Label.IsRich));
    }

    [Fact]
    public void A_field_lower_than_a_line_can_be_written_in()
    {
        var field = Field("hasLines='true'");
        // No whole line fits into 20. Showing the caret must still work, and the change is
        // reported once.
        field.Frame.Height = 20;
        field.Changed += text => log_.Add(text);
        field.Focus();
        stage_.Type("a");
        Assert.Equal(["a"], log_);
    }

    [Fact]
    public void The_back_key_goes_to_the_last_who_asked()
    {
        // The last to subscribe is asked first, and true ends the search. The popup takes the
        // first press; at the second the log has two entries, it answers false, and the scene is
        // asked.
        stage_.Stage.Pointers.Back += () => { log_.Add("scene"); return true; };
        stage_.Stage.Pointers.Back += () => { log_.Add("popup"); return log_.Count < 2; };
        stage_.Press(Key.Escape);
        stage_.Press(Key.Escape);
        Assert.Equal(["popup", "popup", "scene"], log_);
    }

    [Fact]
    public void A_list_may_grow_while_it_is_filled()
    {
        var list = Rows();
        list.Fill = (i, cell) =>
        {
            cell.GetComponent<Label>()!.Text = $"row {i}";
            // Sets the count from within the filling that setting the count has begun. The
            // condition lets that happen once; without it the list would be filled over and over.
            if (i == 2 && list.Count == 4) list.Count = 5;
        };
        list.Count = 4;
        stage_.Advance(.01);
        // The order of the cells is left open, but each row must be there exactly once.
        Assert.Equal(["row 0", "row 1", "row 2", "row 3", "row 4"], stage_.Texts.Order());
    }

    [Fact]
    public void What_is_hidden_under_a_finger_is_free_when_it_comes_back()
    {
        var view = stage_.ShowXml("""
            <object>
              <scrollView name="list" component="TouchArea" at="top" w="400" h="400"><object id="Content" at="top" w="400" h="900"/></scrollView>
              <bannerScrollSnapPooled name="pages" component="TouchArea" at="bottom" w="400" h="200"><template id="Cell"><text w="400" h="200"/></template></bannerScrollSnapPooled>
            </object>
            """);
        var (list, pager) = (stage_.Find<ScrollView>("list"), stage_.Find<BannerScrollSnapPooled>("pages"));
        pager.InitPooled(3, (_, _) => { });
        foreach (var (item, by) in new[] { (list.Frame, new Vector2(0, 200)), (pager.Frame, new(-150, 0)) })
        {
            // The finger is lifted while the view is hidden, so neither control sees the release.
            // Shown again, they must not believe that it is still down.
            stage_.Drag(item.ToWorld(item.Box.Center), by, release: false);
            view.SetActive(false);
            stage_.Stage.Inputs.Up(default);
            stage_.Advance(.1);
            view.SetActive(true);
            stage_.Advance(2);
        }
        Assert.Equal((false, false), (list.IsMoving, pager.IsMoving));
    }

    [Fact]
    public void A_list_that_grows_shorter_while_it_rolls_shows_its_rows_at_once()
    {
        var list = Rows();
        list.Count = 200;
        stage_.Advance(.1);
        stage_.Drag(new Vector2(0, -200), new(0, 400), .05);
        stage_.Advance(.2);
        // The throw of 400 in .05 s must still be rolling, as the point is a change in mid-roll.
        Assert.True(list.View.Offset.Y > 1000 && list.View.IsMoving);
        list.Count = 7;
        stage_.Advance(.02);
        // Seven rows end at 700 - 500 = 200. The list has to stand there after a single short
        // frame, not spring back slowly.
        Assert.Equal((200, false), (list.View.Offset.Y, list.View.IsMoving));
        Assert.Contains("row 6", stage_.Texts);
    }

    [Fact]
    public void The_list_of_a_copied_drop_down_works_and_stays_on_the_screen()
    {
        var view = stage_.ShowXml("""
            <object><template name="Choice"><shape component="DropDown" at="bottom" y="20" w="300" h="80" options="one|two|three">
              <text id="Label"/>
              <object id="List" free="true"><column at="top" y="-90" w="300"><touchCatcher id="Option" component="Button" w="300" h="70"><text id="Label"/></touchCatcher></column></object>
            </shape></template></object>
            """);
        // The copy has to open its own list, not the template's.
        var choice = Engine.Views.Copy(view.Find("Choice")!.GetComponent<DropDown>()!, view);
        stage_.Tap(choice.Object);
        // The drop-down stands at the screen's lower edge with its list below it. A tap on the
        // last choice only works if the list was moved into sight. Single also requires that there
        // is one such button.
        stage_.Tap(stage_.Stage.Scenes.FindComponents<Button>().Single(b => b.Label!.Text == "three").Object);
        Assert.Equal((2, false), (choice.Value, choice.IsOpen));
    }

    [Fact]
    public void The_wheel_turns_the_page_where_a_strip_or_the_end_of_a_list_lies_under_it()
    {
        stage_.ShowXml(Scroller);
        var (outer, inner) = (stage_.Find<ScrollView>("outer"), stage_.Find<ScrollView>("inner"));
        // The mouse is over the strip, which can't move up or down, so the page takes the step of
        // 160.
        stage_.Stage.Inputs.Wheel(new(0, 100), new(0, -1));
        stage_.Advance(.5);
        Assert.Equal((0, 160), (inner.Offset.X, outer.Offset.Y));
        // A sideways turn is for the strip; the page keeps its place.
        stage_.Stage.Inputs.Wheel(inner.Frame.Position, new(1, 0));
        stage_.Advance(.5);
        Assert.Equal((160, 160), (inner.Offset.X, outer.Offset.Y));
    }

    [Fact]
    public void Copies_of_a_list_have_cells_of_their_own()
    {
        var view = stage_.ShowXml("""
            <row><template name="Card">
              <scrollView component="TouchArea" w="400" h="500"><cellList id="Content" at="top" w="*" h="1"><template id="Cell"><text w="400" h="100"/></template></cellList></scrollView>
            </template></row>
            """);
        var lists = new CellList[2];
        for (var i = 0; i < 2; i++)
        {
            var card = view.Find("Card")!.Copy(view);
            card.SetActive(true);
            lists[i] = card.GetComponentInChildren<CellList>()!;
        }
        // The first list fills three cells and lets them go before the second needs some. If
        // copies shared a store of cells, the second would get those of the first.
        foreach (var (list, count) in new[] { (0, 3), (0, 0), (1, 3) })
        {
            lists[list].Count = count;
            stage_.Advance(.1);
        }
        Assert.All(lists[1].Visible, shown => Assert.Same(lists[1].Object, shown.Cell.Parent));
    }

    [Fact]
    public void A_slider_follows_the_finger_within_its_ends()
    {
        stage_.ShowXml("<touchCatcher name='slider' component='Slider' value='7' min='2' max='10' steps='true' w='400' h='60'/>");
        var slider = stage_.Find<Slider>("slider");
        Assert.Equal(7, slider.Value);
        slider.Changed += value => log_.Add($"{value}");
        // 400 of width stand for 8 steps, so one is 50 wide. The drag begins at -100, which is 4,
        // and ends at 400, far beyond the right end, where the value stays 10. Each value is
        // reported once.
        stage_.Drag(new Vector2(-100, 0), new(500, 0));
        // The silent change reports nothing, and setting the same value again isn't a change.
        slider.SetSilently(3);
        slider.Value = 3;
        Assert.Equal(["4", "5", "6", "7", "8", "9", "10"], log_);
    }

    [Fact]
    public void Pages_may_change_their_number_while_they_are_filled()
    {
        stage_.ShowXml("<bannerScrollSnapPooled name='pages' component='TouchArea' w='400' h='200'><template id='Cell'><text w='100' h='100'/></template></bannerScrollSnapPooled>");
        var pager = stage_.Find<BannerScrollSnapPooled>("pages");
        void Fill(SceneObject cell, int page)
        {
            log_.Add($"{page}");
            // Starts anew from within the filling of page 1. The first round must stop there: page
            // 2 is no longer filled, and only page 0 of the new round has a cell.
            if (page == 1) pager.InitPooled(1, Fill);
        }
        pager.InitPooled(3, Fill);
        stage_.Advance(.1);
        Assert.Equal(["0", "1", "0"], log_);
        pager.ForEachLiveCell((_, page) => Assert.Equal(0, page));
    }
}
