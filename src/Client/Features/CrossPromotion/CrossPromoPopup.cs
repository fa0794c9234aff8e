namespace Duzu;

/// <summary>A card for each quest that leads out of this game.</summary>
public sealed class CrossPromoPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const float BetweenLooks = 3;

    [Bound] private Label Title = null!;
    [Bound] private CellList CrossPromoFLayer = null!;

    private static CrossPromoController Quests => CrossPromoController.Instance;

    protected override void OnCreated() => CrossPromoFLayer.Fill = static (index, cell) => cell.GetComponent<CrossPromoGameCard>()!.Init(Quests.Quests[index]);

    public void OnPopupEnable()
    {
        Quests.OnXPromoDataUpdated += Refresh;
        DuzuCache.XPromoCountViewed = Quests.QuestCount;
        Count("show");
        Refresh();
        Schedule(LookAgain, BetweenLooks, BetweenLooks);
    }

    public void OnPopupDisable()
    {
        CancelAll();
        if (CrossPromoController.NullableInstance is not { } quests) return;
        quests.OnXPromoDataUpdated -= Refresh;
        Count("hide");
    }

    /// <summary>Those to do, then those to collect and those that are over.</summary>
    private static void Count(string what)
    {
        static string Ids(Func<XPromoQuestState, bool> isMeant) => string.Join('_', Quests.Quests.Where(quest => isMeant(quest.QuestState)).Select(quest => quest.QuestId));
        TW.StatsController.CountV2("popup", 1, "cross_promo", what, "manual", Ids(state => state is not (XPromoQuestState.COMPLETED or XPromoQuestState.REWARDED)),
            $"{Ids(state => state == XPromoQuestState.COMPLETED)}*{Ids(state => state == XPromoQuestState.REWARDED)}");
    }

    private void Refresh()
    {
        Title.UpdateTokenAndRefresh(Quests.Quests.All(quest => quest.Internal) ? "XPROMO_TITLE" : "XPROMO_GAMES");
        CrossPromoFLayer.Count = Quests.QuestCount;
        CrossPromoFLayer.Refresh();
    }

    private void LookAgain()
    {
        if (Quests.IsConnecting) Quests.fetchXPromoQuests();
    }
}
