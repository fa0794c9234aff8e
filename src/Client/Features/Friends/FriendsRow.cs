namespace Duzu;

/// <summary>One row of a list of people: the heading of a group, some cards, or a way to find more.</summary>
public sealed class FriendsRow : Component
{
    [Bound] private SceneObject Heading = null!, syncBanner = null!;
    [Bound] private ReferralFeaturePromo Promo = null!;
    [Bound] private Label Group = null!, Count = null!;
    [Bound] private Row Cards = null!;
    [Bound] private FriendsCard Card = null!;
    private readonly List<FriendsCard> cards_ = [];

    public void ShowBanner() => Turn(syncBanner);

    /// <summary>What it brings to bring friends.</summary>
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
    /// <param name="columns">In the whole list.</param>
    /// <param name="show">Fills a card.</param>
    public void ShowCards(InvitableFriend[] people, int columns, Action<FriendsCard, InvitableFriend> show)
    {
        Turn(Cards.Object);
        while (cards_.Count < columns) cards_.Add(Views.Copy(Card, Cards.Object));
        var width = (Frame.Width - Cards.Spacing * (columns - 1)) / columns;
        for (var i = 0; i < cards_.Count; i++)
        {
            cards_[i].Object.SetActive(i < people.Length);
            if (i >= people.Length) continue;
            cards_[i].Frame.Width = width;
            show(cards_[i], people[i]);
        }
    }

    private void Turn(SceneObject shown)
    {
        foreach (var part in new[] { Heading, syncBanner, Promo.Object, Cards.Object }) part.SetActive(part == shown);
    }
}
