/*
 * Frames the quest cards in a popup: on opening it picks the title, sets the tracking data and has
 * CrossPromoView refresh the cards, and on closing it has the view save what was seen.
 */
namespace Duzu;

/// <summary>The quests that lead out of this game.</summary>
public sealed class CrossPromoPopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private Label Title = null!;
    private CrossPromoView Cards => Object.GetComponentInChildren<CrossPromoView>(true)!;

    public void OnPopupEnable()
    {
        // All is true for an empty list, so without quests the title is XPROMO_TITLE.
        Title.UpdateTokenAndRefresh(CrossPromoController.Instance.Quests.All(quest => quest.Internal) ? "XPROMO_TITLE" : "XPROMO_GAMES");
        SetStatData();
        Cards.OnShown();
    }

    public void OnPopupDisable() => Cards.OnHidden();

    /// <summary>Counts the quests to do, those to collect and those that are over.</summary>
    private void SetStatData()
    {
        // Joins ids, not counts: quest 3 started, 5 completed and 8 rewarded give family "3" and
        // genus "5*8".
        static string Ids(Func<XPromoQuestState, bool> isMeant) =>
            string.Join('_', CrossPromoController.Instance.Quests.Where(quest => isMeant(quest.QuestState)).Select(quest => quest.QuestId));
        PopupComponent.setTrackingData(new()
        {
            kingdom = "cross_promo", class_ = "manual", family = Ids(state => state is not (XPromoQuestState.COMPLETED or XPromoQuestState.REWARDED)),
            genus = $"{Ids(state => state == XPromoQuestState.COMPLETED)}*{Ids(state => state == XPromoQuestState.REWARDED)}",
        });
    }
}
