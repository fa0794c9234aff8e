/*
 * Walks through long lists with the Tab key and checks that each row is reached in order, though a
 * list has cells only for a few of its rows. The tests build a stage from XML, fill a CellList and
 * let Go press the key and collect the labels of what gets the focus. Go also checks that the
 * focused control could be tapped at its centre, so that scrolling has really brought it into the
 * open.
 */
namespace Engine.Tests;

public sealed class CellOrderTests : IDisposable
{
    private readonly TestStage stage_ = new();

    public void Dispose() => stage_.Dispose();

    [Theory]
    [InlineData(530, 1, 0)]
    [InlineData(530, 3, 16)]
    // The sight ends with a row, or between two.
    [InlineData(500, 1, 0)]
    [InlineData(564, 1, 16)]
    [InlineData(570, 1, 16)]
    // Headings, in which keys find nothing.
    [InlineData(530, 1, 0, 5)]
    [InlineData(564, 1, 16, 5)]
    [InlineData(580, 1, 16, 4)]
    [InlineData(564, 1, 16, 5, 2)]
    public void Tab_goes_through_a_long_list_in_its_order(int height, int columns, int spacing, int headings = 99, int inOne = 1)
    {
        stage_.ShowXml($"""
            <column w="400">
              <shape component="Button" w="400" h="80"><text text="before"/></shape>
              <scrollView component="TouchArea RectMask" w="400" h="{height}">
                <cellList id="Content" at="top" w="*" h="1" columns="{columns}" spacing="{spacing}"><template id="Cell"><shape component="Button" w="*" h="100"><text/></shape></template></cellList>
              </scrollView>
              <shape component="Button" w="400" h="80"><text text="behind"/></shape>
            </column>
            """);
        var list = stage_.Find<CellList>("Content");
        // The last inOne rows of each group of headings are headings: 5 and 1 give 4, 9, 14; 5 and
        // 2 give 3, 4, 8, 9. With 99 there is none among 30 rows.
        bool IsHeading(int row) => row % headings >= headings - inOne;
        list.Fill = (i, cell) =>
        {
            cell.GetComponentInChildren<Label>()!.Text = $"{i}";
            cell.GetComponentInChildren<Button>(true)!.Interactable = !IsHeading(i);
        };
        list.Count = 30;
        stage_.Advance(.1);
        string[] rows = [.. Enumerable.Range(0, 30).Where(i => !IsHeading(i)).Select(i => $"{i}")];
        // The three further steps are the button before, the one behind and the way round to the
        // first. With a heading in each five rows that is 24 + 3 steps.
        Assert.Equal(["before", .. rows, "behind", "before"], Go(rows.Length + 3, back: false));
        // The focus stands on \"before\" by now, so the first step back goes round to \"behind\".
        Assert.Equal(["behind", .. rows.Reverse(), "before"], Go(rows.Length + 2, back: true));
    }

    /// <param name="free">What the list keeps free at its end, where a button lies over it. Otherwise the button lies behind the list.</param>
    /// <param name="docked">The row that stays in sight.</param>
    [Theory]
    [InlineData(150, -1)]
    [InlineData(0, 20)]
    [InlineData(0, 2)]
    public void Tab_brings_each_row_out_from_below_what_covers_the_list(int free, int docked)
    {
        // The view is 550 high and ends at -275. With 150 kept free the button lies from -275 to
        // -125, over the list; with 0 it lies from -425 to -275, just below it.
        stage_.ShowXml($"""
            <object>
              <scrollView component="TouchArea RectMask" w="400" h="550">
                <cellList id="Content" at="top" w="*" h="1" padding="0 0 0 {free}"><template id="Cell">
                  <object w="*" h="100"><shape component="Button" w="*" h="*" margin="0 30"><text/></shape></object>
                </template></cellList>
              </scrollView>
              <shape component="Button" y="{free - 350}" w="400" h="150"><text text="button"/></shape>
            </object>
            """);
        var list = stage_.Find<CellList>("Content");
        list.Fill = (i, cell) => cell.GetComponentInChildren<Label>()!.Text = $"{i}";
        (list.Docked, list.Count) = (docked, 30);
        stage_.Advance(.1);
        string[] all = [.. Enumerable.Range(0, 30).Select(i => $"{i}"), "button"];
        Assert.Equal(all, Go(all.Length, back: false));
        // The focus is on the button after the way forward, so the way back begins with row 29 and
        // ends with row 0.
        Assert.Equal(all[..^1].Reverse(), Go(all.Length - 1, back: true));
    }

    [Fact]
    public void A_long_list_has_few_cells_also_where_keys_find_nothing()
    {
        stage_.ShowXml("""
            <scrollView component="TouchArea RectMask" w="400" h="550">
              <cellList id="Content" at="top" w="*" h="1"><template id="Cell"><shape component="Button" w="*" h="100"/></template></cellList>
            </scrollView>
            """);
        var list = stage_.Find<CellList>("Content");
        // Rows 3 to 995 can't be pressed. A search for the next control must not make cells for
        // all of them.
        list.Fill = (i, cell) => cell.GetComponent<Button>()!.Interactable = i is < 3 or > 995;
        list.Count = 1000;
        stage_.Advance(1);
        // Five and a half rows are in sight; the upper bound leaves room for some cells beyond the
        // edges.
        Assert.InRange(list.Object.Children.Count(), 5, 20);
        list.ScrollTo(999);
        stage_.Advance(1);
        Assert.InRange(list.Object.Children.Count(), 5, 20);
    }

    /// <summary>
    /// Presses Tab so many times and returns the label of each control reached. The pause lets the
    /// list finish scrolling, and a step that leaves no control focused fails at once.
    /// </summary>
    private List<string> Go(int steps, bool back)
    {
        var seen = new List<string>();
        for (var i = 0; i < steps; i++)
        {
            stage_.Press(Key.Tab, shift: back);
            stage_.Advance(.3);
            var focus = ((Control)stage_.Stage.Pointers.Focus!).Object;
            // The focused control must be what a tap at its centre would meet; one that is covered
            // or cut off there fails here.
            Assert.Equal(focus, stage_.Stage.Pointers.TargetAt(focus.Frame.WorldBounds.Center));
            seen.Add(focus.GetComponentInChildren<Label>()!.Text);
        }
        return seen;
    }
}
