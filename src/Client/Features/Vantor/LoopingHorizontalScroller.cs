using Duzu;
using Engine;

namespace Vantor;

/// <summary>Something that a <see cref="LoopingHorizontalScroller"/> shows.</summary>
public interface ICellData;

/// <summary>Shows one such thing after another.</summary>
public interface ICellBinder
{
    void Bind(ICellData data);
}

/// <summary>A strip without end: it drifts by itself, a finger can push it, and it has no more cells than are to be seen.</summary>
public sealed class LoopingHorizontalScroller : Component
{
    [Bound] private SceneObject CellPrefab = null!;
    private readonly List<(Frame Frame, ICellBinder Binder)> cells_ = [];
    private IReadOnlyList<ICellData> data_ = [];
    private int headDataIndex_;
    private bool autoScroll_ = true;

    /// <summary>Units a second.</summary>
    public float AutoScrollSpeed { get; set; } = 60;
    /// <summary>Seconds after a finger has left.</summary>
    public float ResumeDelayAfterDrag { get; set; } = .8f;

    private ScrollView ScrollRect => GetComponent<ScrollView>()!;
    private float CellWidth => CellPrefab.Frame.Width;
    /// <summary>Few things come round again only when they have left.</summary>
    private int Places => Math.Max(data_.Count, cells_.Count);

    protected override void OnCreated()
    {
        ScrollRect.DragBegan += _ => { CancelAll(); autoScroll_ = false; };
        ScrollRect.DragEnded += _ => Schedule(() => autoScroll_ = true, ResumeDelayAfterDrag);
    }

    public void Initialize(IReadOnlyList<ICellData> data)
    {
        data_ = data;
        Build();
    }

    protected override void OnRectChanged() => Build();

    private void Build()
    {
        foreach (var (frame, _) in cells_) frame.Object.Destroy();
        cells_.Clear();
        if (data_.Count == 0) return;
        for (var count = (int)MathF.Ceiling(Frame.Width / CellWidth) + 1; count > 0; count--)
        {
            var cell = CellPrefab.Copy(ScrollRect.Content!.Object);
            cells_.Add((cell.Frame, cell.GetComponent<ICellBinder>()!));
        }
        headDataIndex_ = int.MinValue;
        RecycleIfNeeded();
    }

    protected override void OnFrame()
    {
        if (cells_.Count == 0) return;
        using var _ = Stage.Decorate();
        if (autoScroll_ && !ScrollRect.IsMoving) ScrollRect.Offset += new System.Numerics.Vector2(AutoScrollSpeed * Clock.RealDelta, 0);
        RecycleIfNeeded();
    }

    /// <summary>Whoever has left at one side comes in again at the other, with what follows there.</summary>
    private void RecycleIfNeeded()
    {
        var head = (int)MathF.Floor(ScrollRect.Offset.X / CellWidth);
        if (head == headDataIndex_) return;
        var (from, to) = (headDataIndex_, headDataIndex_ + (long)cells_.Count);
        headDataIndex_ = head;
        for (var place = head; place < head + cells_.Count; place++)
        {
            if (place >= from && place < to) continue;
            var (frame, binder) = cells_[Modulo(place, cells_.Count)];
            var index = Modulo(place, Places);
            frame.Object.SetActive(index < data_.Count);
            if (index < data_.Count) binder.Bind(data_[index]);
            frame.Put(place * CellWidth, 0, CellWidth, Frame.Height);
        }
    }

    private static int Modulo(int value, int by) => (value % by + by) % by;
}
