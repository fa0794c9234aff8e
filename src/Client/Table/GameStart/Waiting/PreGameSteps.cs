namespace Duzu;

/// <summary>Shows what a game of teams waits for, or lets it go when the game begins.</summary>
public sealed class ActionShow2v2PreGameStart : BoardAction
{
    private const int PartnersNeeded = 2;
    private bool showLayer_;

    public static ActionShow2v2PreGameStart Create(bool show) => new() { showLayer_ = show };
    public override bool IsQueueable() => true;

    public override void Start()
    {
        if (PersistentComponent.Exists())
        {
            if (!showLayer_ || Game is not { GameType: GameType.TYPE_2v2, IsGameOver: false } game || game.IsActive() || IsDrawn(game)) HideLayer();
            else if (game.TeamPartnerType == TeamPartnerType.FRIENDS && game.GetSeatedPlayers() < PartnersNeeded) Run(ActionShow2v2ShareAndInvite.Create(true));
            else Run(ActionShowWaitingLayer.Create(true));
        }
        OnComplete();
    }

    /// <summary>Whether the draw among the players' boards is being shown below the layer.</summary>
    private static bool IsDrawn(Game game) => game.IsInCountDown() && game.CanPlayBoardSelection();

    private static void HideLayer()
    {
        Run(ActionShow2v2ShareAndInvite.Create(false));
        Run(ActionShowWaitingLayer.Create(false));
    }
}

/// <summary>Shows the code for a partner who is still to come.</summary>
public sealed class ActionShow2v2ShareAndInvite : BoardAction
{
    private bool showShareLayer_;

    public static ActionShow2v2ShareAndInvite Create(bool show) => new() { showShareLayer_ = show };
    public override bool IsQueueable() => true;

    public override void Start()
    {
        if (PersistentComponent is { } holder && holder.Exists())
        {
            if (showShareLayer_ && Game is { } game) holder.PreGameStartLayer2v2.ShowShareAndInviteLayer(game.PrivateRoomKey);
            else if (holder.HasPreGameStartLayer2v2) holder.PreGameStartLayer2v2.GetShareAndInviteLayer().Object.SetActive(false);
        }
        OnComplete();
    }
}

/// <summary>Shows the places that fill. They go with a clash of the two teams, when the game begins.</summary>
public sealed class ActionShowWaitingLayer : BoardAction
{
    private bool showWaitingLayer_;

    public static ActionShowWaitingLayer Create(bool show) => new() { showWaitingLayer_ = show };
    public override bool IsQueueable() => true;

    public override void Start()
    {
        if (PersistentComponent is { } holder && holder.Exists())
        {
            if (showWaitingLayer_ && Game is { } game)
            {
                holder.PreGameStartLayer2v2.ShowWaitingLayer();
                holder.PreGameStartLayer2v2.GetWaitingLayer().ShowPlayers(game);
            }
            else if (holder.HasPreGameStartLayer2v2 && holder.PreGameStartLayer2v2.Object.ActiveSelf) HideWaitingLayer(holder.PreGameStartLayer2v2);
        }
        OnComplete();
    }

    /// <summary>Hides the places: a layer that isn't seen, as after a lost connection, just goes.</summary>
    private static void HideWaitingLayer(PreGameStartLayer2v2 layer)
    {
        if (layer.GetWaitingLayer().Object.IsActive && GameController.Instance.IsActive()) layer.GetWaitingLayer().AnimateAndHide(OnVsAnimationComplete);
        else layer.Object.SetActive(false);

        // The players may wait again by then.
        void OnVsAnimationComplete()
        {
            if (GameController.Instance.IsActive()) layer.Object.SetActive(false);
        }
    }
}
