using System.Collections;

namespace Duzu;

public enum ReconnectionUIState
{
    NONE = 0,
    NO_INTERNET_ICON_UI = 1,
    RECONNECTION_BANNER = 2,
    RECONNECTION_POPUP = 3,
}

/// <summary>
/// Shows the player that the link is in trouble: first nothing, then a banner, then a question. It also watches for answers that should have come, as closely
/// as the server asks for.
/// </summary>
public sealed class GameReconnectionHandler(GameConnectionHandler link, IGameSession session)
{
    private const int SilentAttempts = 2;
    /// <summary>The actions for whose answers the player waits most.</summary>
    private static readonly HashSet<Type> primaryPlayerAction = [typeof(DiceRollActionPacket), typeof(RerollAction), typeof(PawnMoveActionPacket)];

    private Routine? delayedCheck;
    private ActionShowGenericPopup? question_;

    public ReconnectionUIState currentUIState { get; private set; }

    public void OnReconnectTrigger(int reconnectCount)
    {
        if (!session.ShouldReconnect()) return;
        if (link.HasGivenUp(reconnectCount))
        {
            SetReconnectUI(ReconnectionUIState.RECONNECTION_POPUP);
            session.Servers.IncrementWsErrorForStats();
        }
        else if (reconnectCount > SilentAttempts) SetReconnectUI(ReconnectionUIState.RECONNECTION_BANNER);
    }

    public void OnReconnectSuccess() => SetReconnectUI(ReconnectionUIState.NONE);

    public void OnPacketRecieved()
    {
        if (currentUIState != ReconnectionUIState.NONE) SetReconnectUI(ReconnectionUIState.NONE);
    }

    /// <summary>Shows how bad the line is. Until the server speaks again, the shown state can only get worse.</summary>
    public void SetReconnectUI(ReconnectionUIState state)
    {
        if (state == ReconnectionUIState.NONE)
        {
            currentUIState = state;
            HideAllReconnectionUIs();
            CleanupDelayedChecks();
            CloseQuestion();
            return;
        }
        if (state < currentUIState) return;
        currentUIState = state;
        if (state == ReconnectionUIState.RECONNECTION_POPUP) AskToGoOn();
        else ActionSetReconnectingState.Create(state).RunAction();
    }

    public void HideAllReconnectionUIs() => ActionSetReconnectingState.Create(ReconnectionUIState.NONE).RunAction();

    private void AskToGoOn()
    {
        Count("reconnect_popup_show");
        CloseQuestion();
        // At a table that waits it would be the way out.
        if (GameController.Instance.IsActive()) PopupController.Instance.TryClosingActivePopup();
        link.OnReconnectPopupShow();
        Count("reconnect_popup_show", 3);
        question_ = ActionShowGenericPopup.Create("ERROR_POPUP_TITLE", "LIVESERVER_CONNECTION_ISSUE_TEXT", link.ReconnectFromPrompt, LeaveForLobby,
            "BTN_RETRY", "LOBBY_INGAME_TOKEN", twoButtons: true, backButtonClose: false, secondaryButtonColor: PopupButtonColor.Red);
        question_.RunAction();
    }

    private void LeaveForLobby()
    {
        link.ResetWaitForReconnectPrompt();
        session.Disconnect(true, GameExitType.GAME_INTERNAL, "");
    }

    /// <summary>Closes the question when the link recovers before the player answers: then there is nothing to ask any more.</summary>
    private void CloseQuestion()
    {
        link.ResetWaitForReconnectPrompt();
        question_?.Withdraw();
        question_ = null;
    }

    /// <summary>Says that no game server takes the player in, and offers a game on this device instead.</summary>
    public void ShowJoinFailed()
    {
        PopupController.Instance.HideAllActivePopups();
        ActionHideLobbySpinner.Create().RunAction();
        Count("reconnect_popup_show", 2);
        if (!session.HasDeclined) GameController.InLobby(OfferOfflineGame);
        // Whoever wanted the next game stands at a board where nothing is played any more.
        session.Disconnect(true, GameExitType.GAME_INTERNAL, "");
    }

    private void OfferOfflineGame() =>
        ActionShowGenericPopup.Create("ERROR_POPUP_TITLE", "OFFLINE_MSG_TOKEN", session.OfferOfflineGame,
            PopupController.Instance.HideAllActivePopups,
            "CONTINUE_TOKEN", "CANCEL_TOKEN", twoButtons: true, secondaryActionOnClose: true, secondaryButtonColor: PopupButtonColor.Red).RunAction();

    /// <summary>Waits for the server's answer to a roll or a move.</summary>
    public void OnPlayerAction(WsGameMessage message)
    {
        if (primaryPlayerAction.Contains(message.GetType()) && Limits is { reconnectDelayAfterPlayerAction: > 0 } limits)
            Watch(limits.reconnectDelayAfterPlayerAction,
                limits.uxOnPlayerActionTimeout > 0 ? ReconnectionUIState.RECONNECTION_BANNER : ReconnectionUIState.NONE, "self_action_timeout");
    }

    /// <summary>Waits for the server's word when a player's time is up: it has to say what comes next.</summary>
    public void OnPlayerTimerUIEnd(int index)
    {
        if (session.MyIndex != session.LastServerPacketIndex && Limits is { reconnectDelayAfterOppoenntTimer: > 0 } limits)
            Watch(limits.reconnectDelayAfterOppoenntTimer, limits.uxOnOpponentTimeout > 0 ? ReconnectionUIState.NO_INTERNET_ICON_UI : ReconnectionUIState.NONE,
                "opp_timer_expire");
    }

    private static ReconnectionUSControlledParams? Limits => UserController.GetCurrentUser()?.ReconnectionParams;

    private void Watch(float seconds, ReconnectionUIState state, string source)
    {
        if (delayedCheck is { IsDone: false }) return;
        delayedCheck = link.StartRoutine(Check(seconds, state, source));
    }

    private IEnumerator Check(float seconds, ReconnectionUIState state, string source)
    {
        var start = Utils.SteadyNow() / 1000;
        yield return Wait.RealSeconds(seconds);
        delayedCheck = null;
        if (link.LastPacketTime >= start || !session.ShouldReconnect()) yield break;
        link.ReconnectWithStats(source);
        if (state != ReconnectionUIState.NONE) SetReconnectUI(state);
    }

    public void CleanupDelayedChecks()
    {
        ComponentExtensions.StopSafely(ref delayedCheck);
    }

    private static void Count(string kingdom, int count = 1) => TW.StatsController.CountV2("debug", count, kingdom);
}
