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

/// <summary>Hides the name of the board's owner when the match is over.</summary>
public sealed class ActionResetBoardViews : BoardAction
{
    public static ActionResetBoardViews Create() => new();
    public override void Start() => Board?.ResetBoardOwnerName();
}
