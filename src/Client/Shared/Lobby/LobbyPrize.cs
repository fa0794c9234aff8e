using System.Collections;

namespace Duzu;

/// <summary>
/// What is the player's and waits to be collected, or to be seen. All of it stands in one row: what was offered and not collected goes to its end, and
/// what has lost its reason leaves it.
/// </summary>
/// <param name="isLeft">Something waits. It may also be collected elsewhere.</param>
/// <param name="show">Offers the first of it.</param>
public sealed class LobbyPrize(Func<bool> isLeft, Action show)
{
    private static readonly PerSession<List<LobbyPrize>> row_ = new(() => []);
    private static Routine? offering_;
    private readonly Action show_ = show;

    private const int Next = -1;
    /// <summary>On which it was last offered: the first is the one for which that's longest ago.</summary>
    private int visit_;

    /// <summary>Something can still be offered on this visit.</summary>
    internal static bool Waits => row_.Value.Exists(prize => prize.IsDue);
    /// <summary>Who has paid for it looks for it: it comes before the others.</summary>
    public bool IsPaidFor { get; init; }
    private bool IsLeft => LobbyEntries.Ask(isLeft);
    private bool IsDue => visit_ != LobbyTurn.Visit && IsLeft;

    /// <summary>What is in the purse already, and is shown once.</summary>
    public static void Offer(Action show, bool isPaidFor = false)
    {
        var isLeft = true;
        new LobbyPrize(() => isLeft, () =>
        {
            isLeft = false;
            show();
        }) { IsPaidFor = isPaidFor }.Offer();
    }

    /// <summary>Something may wait: can be said as often as one likes.</summary>
    public void Offer()
    {
        if (!row_.Value.Contains(this)) row_.Value.Add(this);
        if (offering_ is not { IsDone: false }) offering_ = ApplicationController.Instance.StartRoutine(OfferInTurn());
    }

    /// <summary>The player has it. If there is more, that comes at once.</summary>
    public void GoOn()
    {
        if (!IsLeft) return;
        visit_ = Next;
        Offer();
    }

    private static IEnumerator OfferInTurn()
    {
        while (row_.Value is { Count: > 0 } row)
        {
            if (LobbyTurn.IsFree()) OfferNext(row);
            yield return null;
        }
    }

    private static void OfferNext(List<LobbyPrize> row)
    {
        row.RemoveAll(prize => !prize.IsLeft);
        var next = row.FindAll(prize => prize.IsDue).MinBy(prize => (prize.visit_ != Next, !prize.IsPaidFor, prize.visit_));
        if (next == null || !LobbyTurn.TryTakeTurnForPrize(next.visit_ == Next)) return;
        next.visit_ = LobbyTurn.Visit;
        Log.Guard(next.show_);
    }
}
