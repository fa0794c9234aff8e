/*
 * Shows the cross promotion popup with four invented quests, each in a different state and most
 * with a different kind of reward. Fill has Prepare hand them to the controller before it opens
 * the popup.
 */
namespace Gallery;

internal sealed class CrossPromoSample : ISample
{
    public string View => "Popups/Lobby/CrossPromoPopupNew";

    public void Fill(SceneObject view)
    {
        Prepare();
        view.GetComponent<CrossPromoPopup>()!.OnPopupEnable();
    }

    /// <summary>
    /// Needs no view and no signed-in player, so other samples can call it before they open theirs.
    /// </summary>
    internal static void Prepare() =>
        CrossPromoController.Instance.Take(new()
        {
            XPromoQuests =
            [
                new()
                {
                    // QuestState is left out, so this quest has the default state. The texts are
                    // added to dictionaries that the quest must already have created, and only
                    // under ENGLISH.
                    QuestId = 11, SpecialTag = XPromoSpecialTag.FEATURED, ShouldShowRedDot = true, Rewards = new() { Cash = 25 },
                    TitleLoc = { ["ENGLISH"] = "Card Nights" }, DescriptionLoc = { ["ENGLISH"] = "Win 3 card games" },
                },
                new()
                {
                    QuestId = 12, SpecialTag = XPromoSpecialTag.HOT_DEAL, QuestState = XPromoQuestState.COMPLETED,
                    Rewards = new() { Coins = 6000 }, TitleLoc = { ["ENGLISH"] = "Word Trip" },
                    DescriptionLoc = { ["ENGLISH"] = "Reach stage 10" },
                },
                new()
                {
                    QuestId = 13, QuestState = XPromoQuestState.REWARDED, Rewards = new() { Dice = "19" },
                    TitleLoc = { ["ENGLISH"] = "Bubble Bay" }, DescriptionLoc = { ["ENGLISH"] = "Pop 500 bubbles" },
                },
                new()
                {
                    QuestId = 14, Internal = true, QuestState = XPromoQuestState.UNCONNECTED, Rewards = new() { Cash = 15 },
                    TitleLoc = { ["ENGLISH"] = "One more account" },
                    DescriptionLoc = { ["ENGLISH"] = "Connect your partner account and collect a reward." },
                },
            ],
        });
}
