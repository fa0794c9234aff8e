namespace Duzu;

/// <summary>What a board's view is made of. The four of each kind stand in the order of the corners: clockwise from the lower left.</summary>
public sealed class BoardComponents : Component
{
    public RuleType BoardType { get; set; }
    /// <summary>The id of the board whose cells and tray are shown.</summary>
    public string BoardId { get; private set; } = BoardLoader.Default;
    /// <summary>Holds the cells of the track and of the home lanes.</summary>
    [Bound] public SceneObject BoardTiles = null!;
    public SceneObject[] HomeTiles = [];
    public SceneObject[] ClassicArrows = [];
    /// <summary>The tray below the field; each board has its own.</summary>
    public Picture? Tray;
    /// <summary>The middle, painted for the colour in the first corner.</summary>
    public Picture? Middle;

    public void SetLook(string boardId)
    {
        BoardId = boardId;
        if (!ItemArt.Await("board", boardId, 1, this, Repaint))
            TW.StatsController.CountV2("debug", 1, "boardDebug", $"{GameController.Instance.RuleType}", "notDownloaded", boardId);
        if (boardId != BoardLoader.Default && Tray is { } tray) tray.Art = ArtOf("tray");
        foreach (var yard in Object.GetComponentsInChildren<DuzuBase>(true))
            yard.SetOrnament(boardId == BoardLoader.Default ? null : Art.Pictures.Find("board", BoardLoader.LookOf(boardId), "base"));
    }

    private void Repaint()
    {
        SetLook(BoardId);
        foreach (var cell in Object.GetComponentsInChildren<DuzuCell>(true)) cell.Repaint();
    }

    /// <summary>The picture of a piece: "tray", "cell-plain" or "cell-safe".</summary>
    public string ArtOf(string piece) =>
        (BoardId == BoardLoader.Default ? null : Art.Pictures.Find("board", BoardLoader.LookOf(BoardId), piece))
            ?? (piece == "tray" ? "Art/board-tray" : $"Art/{piece}");
}
