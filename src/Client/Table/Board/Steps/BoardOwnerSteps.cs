namespace Duzu;

/// <summary>Says whose board is played on.</summary>
public sealed class ActionUpdateBoardOwnerName : BoardAction
{
    public static ActionUpdateBoardOwnerName Create() => new();
    public override bool IsQueueable() => true;

    public override void Start()
    {
        Board?.UpdateBoardOwnerName();
        OnComplete();
    }
}

/// <summary>Takes away what stood over the board for the time of the match.</summary>
public sealed class ActionResetBoardViews : BoardAction
{
    public static ActionResetBoardViews Create() => new();
    public override void Start() => Board?.ResetBoardOwnerName();
}
