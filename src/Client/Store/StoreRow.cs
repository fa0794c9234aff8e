namespace Duzu;

/// <summary>One row of the store's page: a heading, some cards, or a section's own view.</summary>
public sealed class StoreRow : Component
{
    [Bound] private SceneObject Heading = null!, Clock = null!, RulesButton = null!;
    [Bound] private Label SectionName = null!, TimeLeft = null!;
    [Bound] private Row Cards = null!;
    [Bound] private ItemCard Card = null!;
    private readonly List<ItemCard> cards_ = [];
    private StoreSection? section_;
    private SceneObject? view_;

    public void ShowHeading(StoreSection section)
    {
        Turn(heading: true, cards: false);
        SectionName.UpdateTokenAndRefresh(section.Token);
        RulesButton.SetActive(section.Rules.Length > 0);
        section_ = section;
        CancelAll();
        Schedule(Count, 0, 1);
        Count();
    }

    private void OnRules()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("popup", 1, section_!.Name + "_info_popup", "open");
        ActionShowGenericPopup.Create(section_.Token, section_.Rules, primaryButtonText: "PRIVACY_OKAY").RunAction();
    }

    private void Count()
    {
        var left = section_?.SecondsLeft?.Invoke() ?? 0;
        Clock.SetActive(left > 0);
        if (left > 0) TimeLeft.Text = LobbyCard.TimeText(left);
    }

    /// <param name="goods">At most as many as there are columns.</param>
    /// <param name="columns">In the whole list.</param>
    public void ShowCards(IReadOnlyList<StoreGoods> goods, int columns)
    {
        Turn(heading: false, cards: true);
        while (cards_.Count < columns) cards_.Add(Views.Copy(Card, Cards.Object));
        var width = (Frame.Width - Cards.Spacing * (columns - 1)) / columns;
        for (var i = 0; i < cards_.Count; i++)
        {
            cards_[i].Object.SetActive(i < goods.Count);
            if (i >= goods.Count) continue;
            cards_[i].Frame.Width = width;
            cards_[i].Show(goods[i]);
        }
    }

    /// <summary>It belongs to the store, and is only lent to the row in which it's seen.</summary>
    public void ShowView(SceneObject view)
    {
        Turn(heading: false, cards: false);
        view_ = view;
        view.SetParent(Object, false);
        view.SetActive(true);
    }

    private void Turn(bool heading, bool cards)
    {
        // Another row may have it by now.
        if (view_?.Parent == Object) view_.SetActive(false);
        Heading.SetActive(heading);
        Cards.Object.SetActive(cards);
    }
}
