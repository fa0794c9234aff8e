namespace Duzu;

/// <summary>A row of equal parts, of which the first ones are filled.</summary>
public sealed class SegmentedProgressBar : Component
{
    [Bound] private SegmentSlot segmentSlotPrefab = null!;
    private readonly List<SegmentSlot> _pool = [];

    public void Init(int totalSegments, int filledSegments)
    {
        Views.ShowEach(Enumerable.Range(0, totalSegments), _pool, (i, slot) => slot.Init(i < filledSegments, i == 0, i == totalSegments - 1),
            () => Views.Copy(segmentSlotPrefab, Object));
    }
}

/// <summary>One part, with what joins it to the next ones.</summary>
public sealed class SegmentSlot : Component
{
    [Bound] private SceneObject filledContent = null!, left = null!, right = null!;

    public void Init(bool isFilled, bool isLeftMost, bool isRightMost)
    {
        filledContent.SetActive(isFilled);
        left.SetActive(!isLeftMost);
        right.SetActive(!isRightMost);
    }
}
