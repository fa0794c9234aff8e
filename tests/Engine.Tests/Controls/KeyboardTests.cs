/*
 * Checks what keys do to views and buttons laid out from XML: arrows, page keys, Home and End
 * scroll, Tab moves the focus, Enter presses the focused button and Escape raises Back. A test
 * shows its layout on the stage held by the fixture, presses keys, lets stage time pass and then
 * reads scroll offsets, click counts or the name of the focused control. Scrolling takes time, so
 * an offset counts as settled only after the stage has advanced.
 */
using System.Numerics;

namespace Engine.Tests;

public sealed class KeyboardTests : IDisposable
{
    private readonly TestStage stage_ = new();

    public void Dispose() => stage_.Dispose();

    /// <summary>
    /// Half a second is enough for the scrolling to end, so the offset returned is where the view
    /// came to rest.
    /// </summary>
    private Vector2 Scrolled(string view, Key key)
    {
        stage_.Press(key);
        stage_.Advance(.5);
        return stage_.Find<ScrollView>(view).Offset;
    }

    /// <summary>
    /// The places follow one another, since the view isn't reset between keys. An arrow moves 160
    /// and a page key 450, nine tenths of the view's height of 500: 160 + 450 = 610, 610 - 160 =
    /// 450, 450 - 450 = 0. End stops at 2500 - 500 = 2000, where a further Down changes nothing,
    /// and Right leaves a vertical view alone.
    /// </summary>
    [Fact]
    public void Keys_scroll_the_text_in_the_middle_of_the_window()
    {
        stage_.ShowXml("""
            <object w="*" h="*">
              <shape name="button" component="Button" at="top" w="200" h="90"/>
              <scrollView name="other" component="TouchArea" at="bottom" w="400" h="400"><shape id="Content" at="top" w="*" h="2000"/></scrollView>
              <scrollView name="text" component="TouchArea" at="center" w="400" h="500"><shape id="Content" at="top" w="*" h="2500"/></scrollView>
            </object>
            """);
        // A button has nothing to do with these keys.
        stage_.Press(Key.Tab);
        // The key stands in both tuples so that a failed comparison names the key that went wrong.
        foreach (var (key, place) in new[]
        {
            (Key.Down, 160), (Key.PageDown, 610), (Key.Up, 450), (Key.PageUp, 0), (Key.End, 2000), (Key.Down, 2000), (Key.Home, 0), (Key.Right, 0),
        })
            Assert.Equal((key, place), (key, (int)MathF.Round(Scrolled("text", key).Y)));
        // The second view could scroll as well, but it lies at the bottom and not in the middle.
        Assert.Equal(0, stage_.Find<ScrollView>("other").Offset.Y);

        // A plain shape now covers the window. The text was left at 0 by Home, so a Down that got
        // through to it would show as 160.
        stage_.ShowXml("<shape w='*' h='*'/>");
        Assert.Equal(0, Scrolled("text", Key.Down).Y);
    }

    /// <summary>
    /// The content is 90 + 2000 + 90 = 2180 high in a view of 500, so the first and the last button
    /// are never in view together. An Enter on a focused button that is out of view scrolls back to
    /// it without a click; the next one clicks.
    /// </summary>
    [Fact]
    public void What_keys_have_scrolled_away_is_seen_again_before_it_is_pressed()
    {
        stage_.ShowXml("""
            <scrollView name="page" component="TouchArea RectMask" at="center" w="400" h="500">
              <column id="Content" at="top" w="*">
                <shape name="buy" component="Button" w="200" h="90"/><shape w="*" h="2000"/><shape name="last" component="Button" w="200" h="90"/>
              </column>
            </scrollView>
            """);
        var presses = 0;
        foreach (var name in new[] { "buy", "last" }) stage_.Find<Button>(name).Clicked += () => presses++;
        stage_.Press(Key.Tab);
        Scrolled("page", Key.End);
        // The tuple is built from left to right, so the presses are read after Enter has been
        // handled.
        Assert.Equal((0, 0), (Scrolled("page", Key.Enter).Y, presses));
        stage_.Press(Key.Enter);
        Assert.Equal(1, presses);

        // So is what has gone just now, while the text still moves.
        stage_.Press(Key.End);
        stage_.Advance(.1);
        // The same rule holds .1 seconds into the scrolling: the view returns to 0 and the count
        // stays at 1.
        Assert.Equal((0, 1), (Scrolled("page", Key.Enter).Y, presses));
        // Where Tab leads is seen a moment later.
        stage_.Press(Key.Tab);
        // No time passes after Tab, so the last button is still on its way into view. Enter counts
        // all the same, because it was Tab that chose the button and not the user who scrolled it
        // away.
        stage_.Press(Key.Enter);
        Assert.Equal(2, presses);
    }

    /// <summary>
    /// The row is as high as the view around it and so takes up the middle of the window. Right
    /// goes to the row, but PageDown passes it by and moves the page by nine tenths of 400, which
    /// is 360.
    /// </summary>
    [Fact]
    public void A_page_is_that_of_the_list_also_where_a_row_lies_in_the_middle()
    {
        stage_.ShowXml("""
            <scrollView name="page" component="TouchArea" at="center" w="1200" h="400">
              <column id="Content" at="top" w="*">
                <scrollView name="row" component="TouchArea" horizontal="true" vertical="false" w="*" h="400"><row id="Content" at="left" h="*"><shape w="3000" h="*"/></row></scrollView>
                <shape w="*" h="2000"/>
              </column>
            </scrollView>
            """);
        Assert.Equal(160, Scrolled("row", Key.Right).X);
        Assert.Equal(360, Scrolled("page", Key.PageDown).Y);
        // The row keeps the place it had before PageDown.
        Assert.Equal(160, stage_.Find<ScrollView>("row").Offset.X);
    }

    /// <summary>
    /// Two windows are stacked, the second opened from within the first. After each is closed
    /// nothing has the focus, yet the next Tab returns to the button that opened it.
    /// </summary>
    [Fact]
    public void Tab_goes_back_to_what_had_opened_a_window_that_is_closed()
    {
        stage_.ShowXml("""
            <object w="*" h="*">
              <column at="center"><shape name="first" component="Button" w="200" h="90"/><shape name="opener" component="Button" w="200" h="90"/></column>
              <object name="window" w="*" h="*"><shape w="*" h="*"/><column at="center">
                <shape name="close" component="Button" w="200" h="90"/><shape name="more" component="Button" w="200" h="90"/></column></object>
              <object name="second window" w="*" h="*"><shape w="*" h="*"/><shape name="close second" component="Button" at="center" w="200" h="90"/></object>
            </object>
            """);
        foreach (var (opener, closer, name) in new[] { ("opener", "close", "window"), ("more", "close second", "second window") })
        {
            // The windows are looked up while they are still shown, because Find gives null for a
            // hidden one. The click handlers keep the object itself.
            var window = stage_.Find(name)!;
            stage_.Find<Button>(opener).Clicked += () => window.SetActive(true);
            // Leave is called while the window is still active, and only then is it hidden.
            stage_.Find<Button>(closer).Clicked += () => { stage_.Stage.Pointers.Leave(window); window.SetActive(false); };
        }
        void Hide(string name) => stage_.Find(name)!.SetActive(false);
        Hide("second window");
        Hide("window");
        // Gives the name of the focused control after the presses, or an empty string if there is
        // none. With 0 it reads the focus without moving it.
        string Tab(int times = 1)
        {
            for (var i = 0; i < times; i++) stage_.Press(Key.Tab);
            return (stage_.Stage.Pointers.Focus as Control)?.Object.Name ?? "";
        }
        void Enter()
        {
            stage_.Press(Key.Enter);
            stage_.Advance(.5);
        }

        Assert.Equal("opener", Tab(2));
        Enter();
        Assert.Equal("more", Tab(2));
        Enter();
        Assert.Equal("close second", Tab());
        Enter();
        // One Enter too many opens nothing again.
        Assert.Equal("", Tab(0));
        Enter();
        Assert.Null(stage_.Find("second window"));
        Assert.Equal("more", Tab());
        // The window has two buttons, so Tab goes round from the last to the first.
        Assert.Equal("close", Tab());
        Enter();
        Assert.Equal("opener", Tab());

        // Escape gives the keyboard back to nobody, either.
        stage_.Stage.Pointers.Back += () =>
        {
            Hide("window");
            return true;
        };
        // The focus is on the opener, so the first Enter opens the window. Escape hides it through
        // the Back handler, without a call to Leave, and the second Enter must find nothing to
        // press.
        Enter();
        stage_.Press(Key.Escape);
        Enter();
        Assert.Null(stage_.Find("window"));
        Assert.Equal("opener", Tab());

        // A press by mouse begins anew.
        foreach (var tabs in new[] { 1, 0 })
        {
            // Each round starts with the focus on the opener. The window is then closed by mouse,
            // once after Tab has reached its button and once before; both times the opener is
            // forgotten and Tab starts at the first button.
            Enter();
            Tab(tabs);
            stage_.Tap("close");
            Assert.Equal("first", Tab());
            // Moves on from the first button to the opener, ready for the next round.
            Tab();
        }
    }

    /// <summary>
    /// A list reuses its cells, so the cell that opened a window may show another item when the
    /// window closes. If item b is still there, Tab returns to it; if it was replaced, Tab starts
    /// at a, the top of the list.
    /// </summary>
    [Fact]
    public void Tab_goes_back_to_no_other_item_that_has_taken_the_place_of_what_opened_a_window()
    {
        stage_.ShowXml("""
            <object w="*" h="*">
              <scrollView component="RectMask TouchArea" at="center" w="600" h="900">
                <cellList id="Content" at="top" w="*" h="1"><template id="Cell"><shape component="Button" h="100"/></template></cellList></scrollView>
              <object name="window" w="*" h="*" active="false"><shape w="*" h="*"/><shape name="close" component="Button" at="center" w="200" h="90"/></object>
            </object>
            """);
        // The window is inactive from the start, so it is reached through the root with FindDeep
        // and not with Find.
        var (list, items, window) = (stage_.Find<CellList>("Content"), new[] { "a", "b", "c" }, stage_.Find("Content")!.Root.FindDeep("window")!);
        (list.Fill, list.ItemOf) = ((index, cell) => cell.Name = items[index], index => items[index]);
        string Tab(int times)
        {
            for (var i = 0; i < times; i++) stage_.Press(Key.Tab);
            stage_.Advance(.1);
            return (stage_.Stage.Pointers.Focus as Control)?.Object.Name ?? "";
        }
        foreach (var (sold, next) in new[] { (false, "b"), (true, "a") })
        {
            list.Count = items.Length;
            stage_.Advance(.1);
            // Without this the second round would start from b, where the first one ended.
            stage_.Stage.Pointers.Focus = null;
            Assert.Equal("b", Tab(2));
            window.SetActive(true);
            Assert.Equal("close", Tab(1));
            if (sold) items[1] = "new";
            // The array reports no change by itself. The count is set again in both rounds, so
            // that they differ in the item alone.
            list.Count = items.Length;
            stage_.Advance(.1);
            stage_.Stage.Pointers.Leave(window);
            window.SetActive(false);
            Assert.Equal(next, Tab(1));
        }
    }

    /// <summary>
    /// The second card spans 380 to 760, and 760 - 400 = 360 brings all of it into view. Its button
    /// alone, which ends at 470, would need just 70. The long button at the end lets the row scroll
    /// beyond 360, so that this place isn't merely the end of the row.
    /// </summary>
    [Fact]
    public void In_a_row_Tab_shows_a_card_with_what_stands_beside_its_button()
    {
        const string Card = "<row w='380' h='200'><shape name='lock' component='Button' w='90' h='90'/><shape w='*' h='90'/></row>";
        stage_.ShowXml($"""
            <scrollView name="cards" component="TouchArea RectMask" horizontal="true" vertical="false" w="400" h="200">
              <row id="Content" at="left" h="*">{Card}{Card}<shape name="long" component="Button" w="900" h="90"/></row>
            </scrollView>
            """);
        foreach (var place in new[] { 0, 360 })
        {
            stage_.Press(Key.Tab);
            stage_.Advance(.5);
            Assert.Equal(place, stage_.Find<ScrollView>("cards").Offset.X, 1f);
        }
    }
}
