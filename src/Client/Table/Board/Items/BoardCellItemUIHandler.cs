namespace Duzu;

public interface IBoardItemData
{
    DuzuCell? Cell { get; }
}

/// <summary>Something small that lies on a cell.</summary>
public interface IGameBoardCellItemUI<in T>
{
    void init(T data);
    /// <summary>It goes in its own way; nobody asks for it any more.</summary>
    void OnRemove();
}

/// <summary>Keeps what lies on the cells as a feature wants it: the feature says what there is, what is new comes, what is gone leaves.</summary>
public abstract class BoardCellItemUIHandler<T, V> : Component where T : IBoardItemData where V : Component, IGameBoardCellItemUI<T>
{
    private readonly Dictionary<string, V> uis = [];

    protected abstract V Create(T data);

    public void setFinalState(IReadOnlyDictionary<string, T> itemsData)
    {
        foreach (var key in uis.Keys.Where(key => !itemsData.ContainsKey(key)).ToArray())
        {
            uis.Remove(key, out var item);
            if (item.Exists()) item.OnRemove();
        }
        foreach (var (key, data) in itemsData)
        {
            if (uis.ContainsKey(key) || data.Cell is not { } cell) continue;
            var item = uis[key] = Create(data);
            item.Frame.Position = cell.Frame.Position;
            item.Frame.Scale = new(cell.Frame.WorldBounds.Height / item.Frame.WorldBounds.Height);
            item.init(data);
        }
    }
}
