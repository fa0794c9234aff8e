/*
 * Fills a popup with the rule, number of players, entry fee and prizes of the current game each
 * time it is enabled. From there the player can open the rules popup that suits a team game or an
 * ordinary one.
 */
namespace Duzu;

/// <summary>Says what is played at this table, and for how much.</summary>
public sealed class TableInfoPopupComponent : PopupBase, IPopupEnable
{
    [Bound] private Label RuleText = null!;
    [Bound] private Label PlayerCountText = null!;
    [Bound] private Label EntryFeeText = null!;
    [Bound] private Label WinAmountText = null!;
    [Bound] private Label WinAmountSecondPrizeText = null!;
    [Bound] private SceneObject SecondPrize = null!;
    [Bound] private SceneObject Stakes = null!;

    public void OnPopupEnable()
    {
        // Without a game, or with a rule that the configuration doesn't hold, the labels stay as
        // they were.
        if (GameController.Instance.Game is not { } game || !GameRulesConfiguration.Packed.Rules.ContainsKey(game.RuleType)) return;
        RuleText.UpdateTokenAndRefresh(RulesPage.NameOf(game.RuleType));
        if (GameController.Instance.IsTeamGame()) PlayerCountText.UpdateTokenAndRefresh("2 vs 2");
        else
        {
            // An offline game counts its actual players; online it is 2 for TYPE_1v1 and 4
            // otherwise.
            var players = game.IsOfflineGame ? game.PlayersList.Count : game.GameType == GameType.TYPE_1v1 ? 2 : 4;
            PlayerCountText.UpdateTokenAndRefresh("MAX_PLAYERS_GAME", ("PLAYERS", $"{players}"));
        }
        // Offline games hide the stakes, though the labels below are still filled.
        Stakes.SetActive(!game.IsOfflineGame);
        EntryFeeText.Text = Utils.GetShortNumber(game.BetAmount);
        WinAmountText.Text = Utils.GetShortNumber(game.RoomInfo.WinAmount);
        // How many of the friends win is known once they play.
        var second = game.RoomInfo.WinXp.Count == 1 ? 0 : game.WinRewards.GetValueOrDefault(2);
        // The second prize is 0, and hidden, when WinXp has exactly one entry or WinRewards has
        // nothing under key 2.
        SecondPrize.SetActive(second > 0);
        WinAmountSecondPrizeText.Text = Utils.GetShortNumber(second);
    }

    private void OnInfoPressed()
    {
        TW.StatsController.CountV2("button", 1, "TableInfoPopupComponent", "OnInfoPressed");
        TW.StatsController.CountV2("button", 1, "rules_popup", "ingame_help", "", "", GameController.Instance.getCurrentGameInstanceId());
        SoundManager.Instance.PlayClickSound();
        // The two popups differ: the team one starts with what partners do for each other.
        ActionShowPopup.Create(GameController.Instance.IsTeamGame() ? POPUPS.RULES_POPUP_2V2 : POPUPS.RULES_INFO_POPUP).RunAction();
    }

    private void OnOkPressed()
    {
        TW.StatsController.CountV2("button", 1, "TableInfoPopupComponent", "OnOkPressed");
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_2, SOUNDPOOL.COMMON);
        Hide();
    }
}
