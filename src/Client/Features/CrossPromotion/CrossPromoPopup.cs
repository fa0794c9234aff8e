namespace Duzu;

/// <summary>The quests that lead out of this game.</summary>
public sealed class CrossPromoPopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private Label Title = null!;

    public void OnPopupEnable()
    {
        Title.UpdateTokenAndRefresh(CrossPromoController.Instance.Quests.All(quest => quest.Internal) ? "XPROMO_TITLE" : "XPROMO_GAMES");
        SetStatData("show");
    }

    public void OnPopupDisable()
    {
        if (CrossPromoController.NullableInstance != null) SetStatData("hide");
    }

    /// <summary>Those to do, then those to collect and those that are over.</summary>
    private static void SetStatData(string what)
    {
        static string Ids(Func<XPromoQuestState, bool> isMeant) =>
            string.Join('_', CrossPromoController.Instance.Quests.Where(quest => isMeant(quest.QuestState)).Select(quest => quest.QuestId));
        TW.StatsController.CountV2("popup", 1, "cross_promo", what, "manual",
            Ids(state => state is not (XPromoQuestState.COMPLETED or XPromoQuestState.REWARDED)),
            $"{Ids(state => state == XPromoQuestState.COMPLETED)}*{Ids(state => state == XPromoQuestState.REWARDED)}");
    }
}
