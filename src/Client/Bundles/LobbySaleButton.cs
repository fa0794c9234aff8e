/*
 * Shows the running offers of the lobby as cards, one at a time. Refresh looks twice a second at
 * which offers there are, and Next moves on every five seconds; both use Show, which keeps the
 * index of the visible card.
 */
namespace Duzu;

/// <summary>One place in the lobby for all offers: they take turns.</summary>
public sealed class LobbySaleButton : Component
{
    private const float Beat = .5f, Turn = 5, FadeTime = .25f;

    [Bound] private LobbyCards Cards = null!;
    private int shown_;

    protected override void OnEnabled()
    {
        Schedule(Refresh, 0, Beat);
        Schedule(Next, Turn, Turn);
    }

    protected override void OnDisabled() => CancelAll();

    private void Refresh()
    {
        if (Cards.Show([.. LobbyEntries.Running(LobbyPlace.Offer)])) Show(0);
        // As its neighbours: below a season's strip there is no room for names.
        Cards.SetNamed(!LobbyEntries.Running(LobbyPlace.Season).Any());
    }

    private void Next()
    {
        if (Cards.Count < 2) return;
        // Goes back to the first after the last: with 3 cards, 2 is followed by 0.
        Show((shown_ + 1) % Cards.Count);
        Cards.Objects[shown_].Frame.Scale = new(.94f);
        Cards.Objects[shown_].Frame.Scale(1, FadeTime).Ease(Ease.OutBack);
    }

    private void Show(int index)
    {
        shown_ = index;
        foreach (var (i, card) in Cards.Objects.Index()) card.SetActive(i == index);
    }
}

public static partial class LobbyEntries
{
    /// <summary>
    /// Stands in the Event place itself, so it isn't one of the offers whose presence it asks
    /// about.
    /// </summary>
    public static readonly LobbyEntry Offers = new()
    {
        Name = "offers", Place = LobbyPlace.Event, KeptPlace = 2, View = "Widgets/LobbySaleButton", IsThere = () => Running(LobbyPlace.Offer).Any(), Open = () => { },
    };
}
