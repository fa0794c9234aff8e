using System.Collections;

namespace Duzu;

/// <summary>What was won and waits to be collected: offered when it's its turn, and again on each later visit to the lobby until the player has it.</summary>
/// <param name="isLeft">Something waits. It may also be collected elsewhere.</param>
/// <param name="show">Offers the first of it.</param>
public sealed class LobbyPrize(Func<bool> isLeft, Func<IAction> show)
{
    private Routine? offering_;
    /// <summary>On which it was last offered.</summary>
    private int visit_;

    /// <summary>Something may wait: can be said as often as one likes.</summary>
    public void Offer()
    {
        if (offering_ is not { IsDone: false }) offering_ = ApplicationController.Instance.StartRoutine(OfferInTurn());
    }

    /// <summary>The player has it. If there is more, that needn't wait for another visit.</summary>
    public void GoOn()
    {
        visit_ = 0;
        Offer();
    }

    private IEnumerator OfferInTurn()
    {
        var (session, hasGone) = (PlayerSession.Current, false);
        visit_ = 0;
        while (true)
        {
            yield return Wait.Until(() => (hasGone = session.HasEnded || !isLeft()) || visit_ != LobbyTurn.Visit && LobbyTurn.Take());
            if (hasGone) yield break;
            visit_ = LobbyTurn.Visit;
            ActionController.Instance.RunAction(show());
        }
    }
}
