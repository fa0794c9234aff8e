namespace Duzu;

/// <summary>One row of a list of people: the heading of a group, some cards, or a way to find more.</summary>
public sealed class FriendsRow : Component
{
    [Bound] private SceneObject Heading = null!, syncBanner = null!;
    [Bound] private ReferralFeaturePromo Promo = null!;
    [Bound] private Label Group = null!, Count = null!;
    [Bound] private Row Cards = null!;
    private readonly Dictionary<string, List<SceneObject>> cards_ = [];

    public void ShowBanner() => Turn(syncBanner);

    /// <summary>Shows the programme for players who bring friends.</summary>
    public void ShowPromo()
    {
        Turn(Promo.Object);
        Promo.Refresh();
    }

    public void ShowHeading(string token, int count)
    {
        Turn(Heading);
        Group.UpdateTokenAndRefresh(token);
        Count.Text = Utils.GetLocaleNumber(count);
    }

    /// <param name="people">At most as many as there are columns.</param>
    /// <param name="columns">The columns of the whole list.</param>
    /// <param name="view">The view of a card.</param>
    /// <param name="show">Fills a card.</param>
    public void ShowCards(InvitableFriend[] people, int columns, string view, Action<SceneObject, InvitableFriend> show)
    {
        Turn(Cards.Object);
        foreach (var card in cards_.Where(kind => kind.Key != view).SelectMany(kind => kind.Value)) card.SetActive(false);
        if (!cards_.TryGetValue(view, out var cards)) cards_[view] = cards = [];
        while (cards.Count < columns)
        {
            cards.Add(Views.Create(view, Cards.Object));
            cards[^1].Name = "Card";
        }
        var width = (Frame.Width - Cards.Spacing * (columns - 1)) / columns;
        Views.ShowEach(people, cards, (person, card) =>
        {
            card.Frame.Width = width;
            show(card, person);
        });
    }

    private void Turn(SceneObject shown)
    {
        foreach (var part in new[] { Heading, syncBanner, Promo.Object, Cards.Object }) part.SetActive(part == shown);
    }
}
