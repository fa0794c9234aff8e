/*
 * Shows or hides the layer behind which a game of teams waits, as one step of the action queue.
 * Start shows it just for an unfinished 2v2 game that isn't active yet; otherwise it hides it,
 * even if showing was asked for. Each way through ends in OnComplete, after the animation if there
 * is one.
 */
namespace Duzu;

/// <summary>Shows what a game of teams waits for, or lets it go when the game begins.</summary>
public sealed class ActionShow2v2PreGameStart : AbstractAction
{
    private const int PartnersNeeded = 2;
    private bool showLayer_;

    public static ActionShow2v2PreGameStart Create(bool show) => new() { showLayer_ = show };
    public override bool IsQueueable() => true;
    public override void ForceStop() { }

    public override void Start()
    {
        if (!PersistentComponent.Exists()) OnComplete();
        else if (showLayer_ && GameController.Instance.Game is { GameType: GameType.TYPE_2v2, IsGameOver: false } game && !game.IsActive()) Show(game, PersistentComponent.PreGameStartLayer2v2);
        else Hide(PersistentComponent);
    }

    private void Show(Game game, PreGameStartLayer2v2 layer)
    {
        // Friends see the invitation until two players are seated; strangers get the waiting layer
        // straight away.
        if (game.TeamPartnerType == TeamPartnerType.FRIENDS && game.GetSeatedPlayers() < PartnersNeeded) layer.ShowShareAndInviteLayer(game.PrivateRoomKey);
        else
        {
            layer.ShowWaitingLayer();
            layer.GetWaitingLayer().ShowPlayers(game);
        }
        OnComplete();
    }

    private void Hide(ComponentHolder holder)
    {
        if (!holder.HasPreGameStartLayer2v2 || !holder.PreGameStartLayer2v2.Object.ActiveSelf)
        {
            OnComplete();
            return;
        }
        var layer = holder.PreGameStartLayer2v2;
        // The closing animation needs a visible waiting layer and an active game; in other cases
        // the layer disappears at once.
        if (layer.GetWaitingLayer().Object.IsActive && GameController.Instance.IsActive()) layer.GetWaitingLayer().AnimateAndHide(() => End(layer));
        else End(layer);
    }

    private void End(PreGameStartLayer2v2 layer)
    {
        layer.Object.SetActive(false);
        OnComplete();
    }
}
