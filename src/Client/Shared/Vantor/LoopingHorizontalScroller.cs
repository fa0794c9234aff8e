using Duzu;

namespace Vantor;

/// <summary>Something that a <see cref="LoopingHorizontalScroller"/> shows.</summary>
public interface ICellData;

/// <summary>A cell of the strip, which shows one <see cref="ICellData"/> after another.</summary>
public interface ICellBinder
{
    void Bind(ICellData data);
}

/// <summary>A strip without end: it drifts by itself, a finger can push it, and it has no more cells than are to be seen.</summary>
public sealed class LoopingHorizontalScroller : Component
{
    [Bound] private SceneObject cellPrefab = null!;
    private readonly List<(Frame Frame, ICellBinder Binder)> _cells = [];
    private IReadOnlyList<ICellData> _data = [];
    private int _headDataIndex;
    private bool autoScroll = true;

    /// <summary>The strip's speed, in units a second.</summary>
    public float autoScrollSpeed { get; set; } = 60;
    /// <summary>Seconds from when a finger has left until it drifts again.</summary>
    public float resumeDelayAfterDrag { get; set; } = .8f;

    private ScrollView ScrollRect => GetComponent<ScrollView>()!;
    private float CellWidth => cellPrefab.Frame.Width;
    /// <summary>
    /// How many places the strip has before it begins anew. There is at least one for each cell, so that nothing is seen twice at once.
    /// </summary>
    private int Places => Math.Max(_data.Count, _cells.Count);

    protected override void OnCreated()
    {
        ScrollRect.DragBegan += OnBeginDrag;
        ScrollRect.DragEnded += OnEndDrag;
    }

    private void OnBeginDrag(Touch touch)
    {
        CancelAll();
        autoScroll = false;
    }

    private void OnEndDrag(Touch touch) => Schedule(() => autoScroll = true, resumeDelayAfterDrag);

    public void Initialize(IReadOnlyList<ICellData> data)
    {
        _data = data;
        Build();
    }

    protected override void OnRectChanged() => Build();

    private void Build()
    {
        foreach (var (frame, _) in _cells) frame.Object.Destroy();
        _cells.Clear();
        if (_data.Count == 0) return;
        for (var count = (int)MathF.Ceiling(Frame.Width / CellWidth) + 1; count > 0; count--)
        {
            var cell = cellPrefab.Copy(ScrollRect.Content!.Object);
            _cells.Add((cell.Frame, cell.GetComponent<ICellBinder>()!));
        }
        _headDataIndex = int.MinValue;
        RecycleIfNeeded();
    }

    protected override void OnFrame()
    {
        if (_cells.Count == 0) return;
        using var _ = Stage.Decorate();
        if (autoScroll && !ScrollRect.IsMoving) ScrollRect.Offset += new System.Numerics.Vector2(autoScrollSpeed * Clock.RealDelta, 0);
        RecycleIfNeeded();
    }

    /// <summary>Moves cells that have left the strip at one side to the other side, and fills them with what follows there.</summary>
    private void RecycleIfNeeded()
    {
        var head = (int)MathF.Floor(ScrollRect.Offset.X / CellWidth);
        if (head == _headDataIndex) return;
        var (from, to) = (_headDataIndex, _headDataIndex + (long)_cells.Count);
        _headDataIndex = head;
        for (var place = head; place < head + _cells.Count; place++)
        {
            if (place >= from && place < to) continue;
            var (frame, binder) = _cells[Modulo(place, _cells.Count)];
            var index = Modulo(place, Places);
            frame.Object.SetActive(index < _data.Count);
            if (index < _data.Count) binder.Bind(_data[index]);
            frame.Put(place * CellWidth, 0, CellWidth, Frame.Height);
        }
    }

    private static int Modulo(int value, int by) => (value % by + by) % by;
}
