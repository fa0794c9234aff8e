using System.Numerics;

namespace Duzu;

public enum BoardIntroItemType { PowerupIntro = 0, SafeTileIntro = 1 }

public sealed record BoardIntroItemData(BoardIntroItemType Type, int CellId) : IBoardItemData
{
    public string GetKey() => $"{Type}";
    public DuzuCell? Cell => ActionController.Instance.componentHolder_?.boardComponent.GetBoardCell(CellId, 0, 0);
}

/// <summary>What newcomers find on the board. The server says where it lies, and whichever pawn ends its move there takes it.</summary>
public sealed class BoardIntroItemController : WeakSingleTon<BoardIntroItemController>
{
    /// <summary>Seconds in which everybody finds their seat.</summary>
    private const float IntroRefreshDelay = 2;

    private readonly Dictionary<string, BoardIntroItemData> items = [];
    private readonly HashSet<BoardIntroItemType> taken_ = [];
    private Tween? introDelayTween;

    /// <summary>The player is being taught something else, or will be in a moment: one thing at a time.</summary>
    public Func<bool> IsPlayerTaught { get; set; } = () => false;

    /// <summary>A pawn has taken it off that place.</summary>
    public event Action<BoardIntroItemType, Vector2>? Taken;

    public void ProcessGameStartPacket(BootCollectPacket packet)
    {
        Reset();
        AddItemIfValid(BoardIntroItemType.PowerupIntro, packet.PowerupTileCell);
        AddItemIfValid(BoardIntroItemType.SafeTileIntro, packet.SafeTileIntroCell);
        if (items.Count > 0) introDelayTween = Tween.Call(IntroRefreshDelay, Refresh).CompleteWhenStopped();
    }

    private void AddItemIfValid(BoardIntroItemType type, int cell)
    {
        if (cell < 0) return;
        var item = new BoardIntroItemData(type, cell);
        items[item.GetKey()] = item;
    }

    public void OnPawnProgress(IEnumerable<PawnProgressInfo> moves)
    {
        if (items.Count == 0) return;
        var found = items.Where(item => moves.Any(move => move.FinalPos == item.Value.CellId)).ToArray();
        foreach (var (key, item) in found)
        {
            items.Remove(key);
            taken_.Add(item.Type);
        }
        if (found.Length > 0) Refresh();
    }

    /// <summary>It has left the board.</summary>
    internal void OnGone(BoardIntroItemType type, Vector2 place)
    {
        if (taken_.Remove(type)) Taken?.Invoke(type, place);
    }

    public bool IsItemOnTile(BoardIntroItemType type) => items.ContainsKey($"{type}");

    public void Reset()
    {
        introDelayTween?.Kill();
        introDelayTween = null;
        taken_.Clear();
        if (items.Count == 0) return;
        items.Clear();
        Refresh();
    }

    /// <summary>When its turn comes among all that is to be seen.</summary>
    public void Refresh() => ActionGeneric.Create(() => ActionController.Instance.componentHolder_?.IntroItems.setFinalState(items)).RunAction();
}
