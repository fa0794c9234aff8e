using System.Collections;

namespace Duzu;

/// <summary>How points look: won, lost, and still to win.</summary>
public enum TileType { Green, Red, Gray }

/// <summary>A row with a tile for each point, and what milestones bring above theirs.</summary>
public sealed class TileProgressBar : Component
{
    private const float Pop = .3f;

    [Bound] private StreakTile Tile = null!;
    private readonly List<StreakTile> tiles_ = [];

    public float TileWidth { get; set; } = 100;
    public float MilestoneWidth { get; set; } = 160;

    /// <summary>Where a point is, and its milestone when it has one.</summary>
    public StreakTile this[int point] => tiles_[point - 1];

    /// <param name="green">Points that are won.</param>
    /// <param name="milestones">By the point that reaches them.</param>
    public void SetProgress(int total, int green, IReadOnlyDictionary<int, (StreakMilestone Milestone, RewardStatus Status)> milestones)
    {
        while (tiles_.Count < total) tiles_.Add(Views.Copy(Tile, Object));
        for (var i = 0; i < tiles_.Count; i++)
        {
            tiles_[i].Object.SetActive(i < total);
            if (i >= total) continue;
            tiles_[i].Type = i < green ? TileType.Green : TileType.Gray;
            var isMilestone = milestones.TryGetValue(i + 1, out var reached);
            tiles_[i].Frame.Width = isMilestone ? MilestoneWidth : TileWidth;
            tiles_[i].ShowMilestone(isMilestone ? reached.Milestone : null, reached.Status);
        }
    }

    /// <summary>So many tiles of one look take another, one after the other: what is won from the start, what is lost from the end.</summary>
    public IEnumerator AnimateProgress(TileType from, TileType to, float duration, int count = int.MaxValue)
    {
        var changing = tiles_.Where(tile => tile.Object.ActiveSelf && tile.Type == from).ToList();
        if (to == TileType.Red) changing.Reverse();
        foreach (var tile in changing.Take(count))
        {
            tile.Type = to;
            tile.Face.Scale = new(1, 1.5f);
            tile.Face.Scale(1, Pop).Ease(Ease.OutBack);
            yield return Wait.Seconds(duration / Math.Min(count, changing.Count));
        }
    }
}

/// <summary>One point, and the reward that it reaches.</summary>
public sealed class StreakTile : Component
{
    [Bound] public Frame Face = null!;
    [Bound] public Button Prize = null!;
    [Bound] private Picture RewardImage = null!, Check = null!;
    [Bound] private Label Number = null!;
    private TokkaraPassReward? reward_;

    public TileType Type
    {
        get;
        set
        {
            field = value;
            var looks = Face.Object.GetComponent<Looks>()!;
            looks.Set("won", value == TileType.Green);
            looks.Set("lost", value == TileType.Red);
        }
    } = TileType.Gray;

    public void ShowMilestone(StreakMilestone? milestone, RewardStatus status)
    {
        Prize.Object.SetActive(milestone != null);
        Number.Object.SetActive(milestone != null);
        if (milestone == null) return;
        // The last of them is the greatest.
        reward_ = TokkaraPassReward.DeserializeBulk(milestone.Reward)[^1];
        RewardImage.Art = RewardRendererHelper.GetRenderValues(reward_).Art;
        Number.Text = $"{milestone.Target}";
        var looks = Prize.GetComponent<Looks>()!;
        looks.Set("ready", status == RewardStatus.AVAILABLE);
        looks.Set("collected", status == RewardStatus.COLLECTED);
        Check.Object.SetActive(status == RewardStatus.COLLECTED);
    }

    private void OnPressed()
    {
        if (reward_ == null || !RewardPreviewHandler.TryShowPreview(reward_)) SoundManager.Instance.PlayClickSound();
    }
}
