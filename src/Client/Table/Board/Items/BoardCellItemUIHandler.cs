namespace Duzu;

public interface IBoardItemData
{
    DuzuCell? Cell { get; }
}

/// <summary>Something small that lies on a cell.</summary>
public interface IGameBoardCellItemUI<in T>
{
    void init(T data);
    /// <summary>Removes the item, with an animation if it likes: the handler has forgotten it.</summary>
    void OnRemove();
}

/// <summary>Shows a feature's items on their cells: it adds items that are new, and removes those that are gone.</summary>
public abstract class BoardCellItemUIHandler<T, V> : Component where T : IBoardItemData where V : Component, IGameBoardCellItemUI<T>
{
    private readonly Dictionary<string, V> uis = [];

    protected abstract V TemplateOf(T data);

    public void setFinalState(IReadOnlyDictionary<string, T> itemsData)
    {
        remove([.. uis.Keys.Where(key => !itemsData.ContainsKey(key))]);
        add(itemsData.Where(item => !uis.ContainsKey(item.Key)));
    }

    private void remove(string[] ids)
    {
        foreach (var id in ids)
        {
            uis.Remove(id, out var item);
            if (item.Exists()) item.OnRemove();
        }
    }

    private void add(IEnumerable<KeyValuePair<string, T>> itemsData)
    {
        foreach (var (key, data) in itemsData.ToArray())
            if (data.Cell is { } cell) InitUiComponent(data, uis[key] = Views.Copy(TemplateOf(data), Object), cell);
    }

    protected virtual void InitUiComponent(T uiData, V itemUI, DuzuCell cell)
    {
        itemUI.Frame.Position = cell.Frame.Position;
        itemUI.Frame.Scale = new(cell.Frame.WorldBounds.Height / itemUI.Frame.WorldBounds.Height);
        itemUI.init(uiData);
    }

    /// <summary>The direction from one cell to another, in degrees.</summary>
    protected static float GetDirectionAngleBetweenCells(DuzuCell from, DuzuCell to) =>
        to.Frame.Position - from.Frame.Position is var way ? MathF.Atan2(way.Y, way.X) * 180 / MathF.PI : 0;
}
