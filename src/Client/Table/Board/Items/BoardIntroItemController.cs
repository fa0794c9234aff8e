using System.Numerics;

namespace Duzu;

public enum BoardIntroItemType { PowerupIntro = 0, SafeTileIntro = 1 }

public sealed record BoardIntroItemData(BoardIntroItemType Type, int CellId) : IBoardItemData
{
    public string GetKey() => $"{Type}";
    public DuzuCell? Cell => ActionController.Instance.componentHolder_?.boardComponent.GetBoardCell(CellId, 0, 0);
}

/// <summary>The signs that newcomers find on cells of the board. The server says which cells; a pawn that ends its move on a sign takes it.</summary>
public sealed class BoardIntroItemController : WeakSingleTon<BoardIntroItemController>
{
    /// <summary>Seconds until the first sign comes, in which everybody finds their seat.</summary>
    private const float IntroRefreshDelay = 2;

    private readonly Dictionary<string, BoardIntroItemData> items = [];
    private Tween? introDelayTween;
    private bool dailyChallengeSafeTileEntrancePending_;

    /// <summary>Whether the player is being taught something else, or will be in a moment: one thing at a time.</summary>
    public Func<bool> IsPlayerTaught { get; set; } = () => false;

    /// <summary>Told when a sign has left the board, with its kind and its place: what the sign has announced can be shown now.</summary>
    public News<BoardIntroItemType, Vector2> Gone { get; } = new();

    public void ProcessGameStartPacket(BootCollectPacket packet)
    {
        Reset(false);
        AddItemIfValid(BoardIntroItemType.PowerupIntro, packet.PowerupTileCell);
        AddItemIfValid(BoardIntroItemType.SafeTileIntro, packet.SafeTileIntroCell);
        dailyChallengeSafeTileEntrancePending_ = IsItemOnTile(BoardIntroItemType.SafeTileIntro);
        if (items.Count > 0) introDelayTween = Tween.Call(IntroRefreshDelay, RefreshBoardItemUI).CompleteWhenStopped();
        else RefreshBoardItemUI();
    }

    private void AddItemIfValid(BoardIntroItemType type, int cell)
    {
        if (cell < 0) return;
        var item = new BoardIntroItemData(type, cell);
        items[item.GetKey()] = item;
    }

    public void OnPawnProgress(IEnumerable<PawnProgressInfo> pawnProgressArray)
    {
        if (items.Count == 0) return;
        var taken = items.Values.Where(item => pawnProgressArray.Any(move => move.FinalPos == item.CellId)).ToArray();
        foreach (var item in taken) items.Remove(item.GetKey());
        if (taken.Length > 0) RefreshBoardItemUI();
    }

    public void RemoveItem(BoardIntroItemType itemType)
    {
        if (itemType == BoardIntroItemType.SafeTileIntro) dailyChallengeSafeTileEntrancePending_ = false;
        if (items.Remove($"{itemType}")) RefreshBoardItemUI();
    }

    public bool IsItemOnTile(BoardIntroItemType itemType) => items.ContainsKey($"{itemType}");

    /// <summary>Whether the day's task is still hidden: it comes out of the marked cell once the sign there has gone.</summary>
    public bool IsDailyChallengeSafeTileEntrancePending() => dailyChallengeSafeTileEntrancePending_;

    internal void MarkDailyChallengeSafeTileEntranceComplete() => dailyChallengeSafeTileEntrancePending_ = false;
    internal void OnGone(BoardIntroItemType type, Vector2 place) => Gone.Tell(type, place);

    public void Reset(bool refreshUi)
    {
        TweenUtils.CleanupTween(ref introDelayTween);
        items.Clear();
        dailyChallengeSafeTileEntrancePending_ = false;
        if (refreshUi) RefreshBoardItemUI();
    }

    /// <summary>Queues a step that shows the present signs on the board.</summary>
    public void RefreshBoardItemUI() =>
        ActionGeneric.Create(() => ActionController.Instance.componentHolder_?.boardComponent.boardIntroItemUI.setFinalState(items)).RunAction();
}
