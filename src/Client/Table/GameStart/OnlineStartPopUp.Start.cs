/*
 * Turns the choices held by the popup into a running join. OnStartClicked goes to
 * StartAgainstComputer or StartOnline; both show the spinner, hand the request to GameController
 * and leave WaitForTable to watch how it ends. The shared state is pressed_, which IsJoining
 * reads: ShowSpinner sets it and ResetSpinner clears it. An online start first has to pass
 * CheckCoins and CheckConnection, which tell the player themselves what is missing.
 */
using System.Collections;

namespace Duzu;

// The choice becomes a game.
public abstract partial class OnlineStartPopUp
{
    private Routine? joining_;
    /// <summary>
    /// Null as long as no join was started. The pressed button is kept so that ResetSpinner clears
    /// the same one, even if an override of PlayButton gives another by then.
    /// </summary>
    private Button? pressed_;

    /// <summary>The button that starts the chosen game.</summary>
    protected virtual Button PlayButton => StartButton;
    /// <summary>Whether a table is on its way.</summary>
    protected bool IsJoining => pressed_ != null;

    protected string ModeName => GameHelper.GetModeName(ruleType_, gameType_);

    public void OnStartClicked()
    {
        TWLogger.Log("OnlineStartPopUp::OnStartClicked start game button");
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_2, SOUNDPOOL.COMMON);
        if (forOffline_) StartAgainstComputer();
        else StartOnline();
        TWLogger.Log("OnlineStartPopUp::OnStartClicked start game button end");
    }

    private void StartAgainstComputer()
    {
        // TYPE_4p gives 4 players and passes 3 to the join; any other type gives 2 and passes 1.
        var players = gameType_ == GameType.TYPE_4p ? 4 : 2;
        TW.StatsController.CountV2("button", players, "play_start", $"{players}", "offline", "", RuleName);
        TW.StatsController.CountV2("button", 0, "play_start", ScreenName, $"{players}");
        ShowSpinner();
        GameController.Instance.TryLocalRoomJoin(ruleType_, gameType_, 1, players - 1, pawnColor_);
        // Begun after the request, because the wait ends as soon as no join is running.
        joining_ = StartRoutine(WaitForTable());
    }

    private void StartOnline()
    {
        var bet = Bet;
        TW.StatsController.CountV2("button", 0, "play_start", ScreenName, TabName, RuleName, $"{bet}");
        // The checks stand before the spinner, so a refused start leaves nothing to undo. Without
        // enough coins the connection isn't looked at, so only one message appears.
        if (!CheckCoins(bet, "bet_screen") || !CheckConnection()) return;
        ShowSpinner();
        // Whoever then joins by a friend's code plays in this colour, too.
        PawnSelectionController.Instance.SetPawnColor(pawnColor_);
        var connection = ExperimentController.Variant(ExperimentNames.DUZU_DOTNET_CONNECT);
        if (gameType_ == GameType.TYPE_PRIVATE)
        {
            TW.StatsController.CountV2("button", connection, "create_table", $"{bet}", "", "", ModeName);
            if (OnGameAVManager.Instance.IsWanted) DuzuCache.FirstPrivateVoiceChatRoomCreated = true;
            // A private table for two against two is requested as TYPE_2v2, while gameType_ stays
            // TYPE_PRIVATE so that the popup keeps its friends screen.
            GameController.Instance.CreatePrivateRoom(ruleType_, partnerType_ == TeamPartnerType.STRANGERS ? GameType.TYPE_2v2 : GameType.TYPE_PRIVATE, bet,
                pawnColor_, pid_);
        }
        else
        {
            TW.StatsController.CountV2("button", connection, partnerType_ == TeamPartnerType.FRIENDS ? "create_table" : "play_start",
                gameType_ == GameType.TYPE_1v1 ? "2" : "4",
                "online", $"{bet}", ModeName);
            GameController.Instance.TryRoomJoin(ruleType_, gameType_, bet, pawnColor_, partnerType: partnerType_);
        }
        joining_ = StartRoutine(WaitForTable());
    }

    private static bool CheckCoins(long bet, string source)
    {
        if (!UserController.Instance.IsInsufficientCurrency(ItemTypes.Coins, bet)) return true;
        EarlyPayerIapController.Instance.ShowInsufficientCoins(bet, source);
        return false;
    }

    /// <summary>Whether there is a connection: it may have gone since the popup was opened.</summary>
    private static bool CheckConnection()
    {
        if (!NetworkController.Instance.IsUserOffline()) return true;
        ActionShowGenericPopup.Create("OFFLINE_TOKEN", "ONLINE_MSG_TOKEN", ActionShowOnlineGamePopup.CreateOffline().RunAction,
            primaryButtonText: "PLAY_OFFLINE", showClose: true)
            .RunAction();
        return false;
    }

    /// <summary>Lets the button work again after a join, which can end in many ways.</summary>
    private IEnumerator WaitForTable()
    {
        yield return Wait.Until(() => !GameController.Instance.IsJoiningRoom());
        // The board is on its way in: nothing to press any more.
        if (GameController.Instance.Game == null) ResetSpinner();
    }

    private void ShowSpinner()
    {
        pressed_ = PlayButton;
        Utils.ShowSpinner(pressed_.Object);
        // Called once pressed_ is set, so an override that asks IsJoining gets true here, and
        // false when ResetSpinner calls it.
        OnJoining();
    }

    public void ResetSpinner()
    {
        ComponentExtensions.StopSafely(ref joining_);
        // Without a pressed button nothing has changed, so OnJoining isn't called. That makes it
        // harmless to reset on opening and closing alike.
        if (pressed_ == null) return;
        Utils.HideSpinner(pressed_.Object);
        pressed_ = null;
        OnJoining();
    }

    protected virtual void OnJoining() { }
}
