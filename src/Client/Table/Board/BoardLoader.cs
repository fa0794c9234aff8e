namespace Duzu;

/// <summary>The views of the variants' own boards, which every client has.</summary>
public static class BOARD_DEFAULT_FALLBACKS
{
    public const string BOLT = "defaultBoards/Bolt_Default", CLASSIC = "defaultBoards/Classic_Default", RUSH = "defaultBoards/Rush_Default",
        DASH_DEATH = "defaultBoards/Dash_Default";
}

/// <summary>Decides which board a match is played on, and makes it.</summary>
public sealed class BoardLoader : AbstractController<BoardLoader>
{
    public const string Default = "default";
    private string boardId = Default;

    public bool IsUsingDefaultBoard => boardId == Default;
    /// <summary>The colour of the bar below the table, to go with the board.</summary>
    public string GetBoardOpacityColor() => ConfigurationController.Instance.BoardConfiguration.GetBoardInfo(boardId).BarColor;

    private static bool AreBoardsOn => ExperimentController.Variant(ExperimentNames.DUZU_BOARD) >= 2;
    /// <summary>The board that was drawn for this match; without one, or with boards switched off, the variant's own.</summary>
    private static string Drawn => AreBoardsOn && GameController.Instance.Game?.GetSelectedBoardIdToApply() is { Length: > 0 } chosen ? chosen : Default;
    /// <summary>Whether another board was drawn since the table was laid.</summary>
    public bool IsOutdated => boardId != Drawn;

    public void UpdateBoardId()
    {
        boardId = Drawn;
        if (boardId != Default && !ConfigurationController.Instance.BoardConfiguration.BoardList.ContainsKey(boardId))
        {
            TW.StatsController.CountV2("debug", 1, "boardDebug", $"{GameController.Instance.RuleType}", "boardNotAvailable", boardId);
            boardId = Default;
        }
        if (AreBoardsOn && IsUsingDefaultBoard) TW.StatsController.CountV2("debug", 1, "boardDebug", "boardId", "default_fallback_flow");
        TW.StatsController.CountV2("debug", 1, "boardDebug", "boardId", boardId);
    }

    public SceneObject SpawnNewInstanceOfBoard(RuleType ruleType, SceneObject parent)
    {
        UpdateBoardId();
        var board = CloneBoard(ruleType, parent, boardId);
        TW.StatsController.CountV2("debug", 1, "boardDebug", $"{ruleType}", IsUsingDefaultBoard ? "defaultPrefab" : "usedBoard",
            IsUsingDefaultBoard ? "" : boardId);
        return board.Object;
    }

    /// <summary>A board's name among the <see cref="Art.Pictures"/>.</summary>
    public static string LookOf(string boardId) =>
        ConfigurationController.Instance.BoardConfiguration.BoardList.GetValueOrDefault(boardId)?.InventoryImgName ?? boardId;

    public static BoardComponents CloneBoard(RuleType ruleType, SceneObject parent, string boardId)
    {
        var board = Views.Create(ruleType switch
        {
            RuleType.CLASSIC => BOARD_DEFAULT_FALLBACKS.CLASSIC,
            RuleType.BOLT => BOARD_DEFAULT_FALLBACKS.BOLT,
            RuleType.RUSH => BOARD_DEFAULT_FALLBACKS.RUSH,
            RuleType.DASH_DEATH => BOARD_DEFAULT_FALLBACKS.DASH_DEATH,
            _ => throw new NotSupportedException($"There is no board for {ruleType}"),
        }, parent).GetComponent<BoardComponents>()!;
        board.SetLook(boardId);
        return board;
    }
}
