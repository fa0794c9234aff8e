/*
 * Checks that a busy button in a recycling list belongs to its item and not to its row number or
 * cell. One test starts a wait on a visible cell, scrolls it away and back, shifts the items, and
 * then completes the wait. The Waiting property reads the labels of the busy cells that are
 * visible at that moment.
 */
namespace Duzu.Tests;

public sealed class WaitingRowsTests : IDisposable
{
    private readonly TestStage stage_ = new();
    private CellList list_ = null!;

    public void Dispose() => stage_.Dispose();

    private string[] Waiting => [.. list_.Visible.Where(row => Utils.IsBusy(row.Cell)).Select(row => row.Cell.GetComponent<Button>()!.Label!.Text)];

    [Fact]
    public void A_row_whose_button_waits_stays_with_its_item()
    {
        stage_.ShowXml("""
            <scrollView component="TouchArea RectMask" w="400" h="500">
              <cellList id="Content" at="top" w="*" h="1" spacing="0"><template id="Cell"><button w="400" h="100" text="-"/></template></cellList>
            </scrollView>
            """);
        list_ = stage_.Find<CellList>("Content");
        string[] items = [.. Enumerable.Range(0, 100).Select(i => $"{i}")];
        // ItemOf tells the list which item a row stands for. Both lambdas capture the variable, so
        // they see the new array once items is assigned again.
        list_.ItemOf = i => items[i];
        list_.Fill = (i, cell) => cell.GetComponent<Button>()!.Label!.Text = items[i];
        list_.Count = items.Length;
        stage_.Advance(.1);
        var answer = new TaskCompletionSource();
        var pressed = list_.Visible.ElementAt(2).Cell;
        Log.Watch(Utils.SpinUntil(pressed, answer.Task));
        Assert.Equal(["2"], Waiting);
        // Out of sight nobody else has its cell.
        for (var offset = 0; offset < 5000; offset += 250)
        {
            list_.View.Offset = new(0, offset);
            stage_.Advance(.05);
            // Item 2 covers 200 to 300 of the content. It is still partly in view at offset 250
            // and gone from 500 on, and no other row may look busy then.
            Assert.Equal(offset < 300 ? ["2"] : [], Waiting);
        }
        list_.View.Offset = default;
        stage_.Advance(.05);
        Assert.Equal(["2"], Waiting);
        // Another one goes before it.
        items = items[1..];
        // Item "2" now has index 1. Setting Count makes the list look at its items again, and the
        // wait has to follow the item there.
        list_.Count = items.Length;
        stage_.Advance(.05);
        Assert.Equal(["2"], Waiting);
        answer.SetResult();
        stage_.Advance(.05);
        Assert.Empty(Waiting);
        Assert.True(pressed.GetComponent<Button>()!.IsInteractable);
    }
}
