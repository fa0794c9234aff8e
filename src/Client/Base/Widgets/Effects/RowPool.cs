/*
 * Hands out the rows of a fixed table, searching in a circle from behind the row given last, and
 * takes them back through ReleaseRow.
 */
namespace Duzu;

/// <summary>A table with a row for each graphic of an effect, so that all of them share one material.</summary>
internal sealed class RowPool<T>(int columns, T initial, string warning)
{
    public const int Rows = 256, InvalidRow = -1;

    private readonly T[][] texture_ = [.. Enumerable.Range(0, Rows).Select(_ => Enumerable.Repeat(initial, columns).ToArray())];
    private readonly bool[] occupiedRows = new bool[Rows];
    private int nextFreeRow;
    private bool rowOverflowWarningShown;

    public T[] this[int row] => texture_[row];

    public int AcquireRow()
    {
        for (var i = 0; i < Rows; i++)
        {
            var row = (nextFreeRow + i) % Rows;
            if (occupiedRows[row]) continue;
            occupiedRows[row] = true;
            nextFreeRow = (row + 1) % Rows;
            return row;
        }
        if (!rowOverflowWarningShown) TWLogger.Log(warning);
        rowOverflowWarningShown = true;
        // When all 256 rows are taken, callers share row 0, and the warning is logged only once.
        return 0;
    }

    public void ReleaseRow(ref int row)
    {
        // Setting the caller's variable to InvalidRow makes a second release do nothing.
        if (row != InvalidRow) occupiedRows[row] = false;
        row = InvalidRow;
    }
}
