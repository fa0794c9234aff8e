/*
 * Turns each incoming RematchCall into a question popup over the lobby, and joins the caller's
 * room if the player accepts.
 */
namespace Duzu;

/// <summary>The other player of the last game asks for another one; the player is in the lobby already.</summary>
public static class RematchCalls
{
    private const long LeastSeconds = 1;

    public static void Show(RematchCall call)
    {
        // The bound itself is excluded: a call with 1 second left is dropped, one with 2 can still
        // be asked.
        if (call.seconds <= LeastSeconds || !SceneController.Instance.IsInLobby() || GameController.Instance.IsJoiningRoom()) return;
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.REMATCH_RECIEVER) is not { } popup) return;
        popup.GetComponent<RematchRecievePopup>()!.Initialize(new() { Name = call.name, Avatar = call.avatar, BetAmount = call.bet }, call.seconds, accepts =>
        {
            // Runs only on the answer, so the pawn colour is the one selected then; a no sends
            // nothing from here.
            if (accepts) GameController.Instance.TryRoomJoin((RuleType)call.rule, (GameType)call.type, call.bet, PawnSelectionController.Instance.SelectedPawnColor, call.room, flowId: RoomJoinFlow.Rematch);
        }, "lobby_st");
        PopupController.Instance.ShowPopup(popup);
    }
}

public sealed class RematchesFeature : Feature
{
    public override IEnumerable<object> Rows => [new Hears<RematchCall>(RematchCalls.Show)];
}
