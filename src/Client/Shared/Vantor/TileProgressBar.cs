using System.Collections;

namespace Duzu;

/// <summary>The look of a point's tile: won, lost, or still to win.</summary>
public enum TileType { Green, Red, Gray }

public enum TileTransitionState { ProgressToLoss = 1, LossToGray = 2, LossToProgress = 3, GrayToProgress = 4 }

public enum RewardStatus { COLLECTED = 0, AVAILABLE = 1, NOT_AVAILABLE = 2 }

/// <summary>What a point brings.</summary>
/// <param name="Number">The number on its tile.</param>
public readonly record struct TileReward(int Number, JSONNode Reward, RewardStatus Status);

/// <summary>A row with a tile for each point, and the rewards of some points above their tiles.</summary>
public sealed class TileProgressBar : Component
{
    private const float Pop = .3f, ScrollTime = .3f;

    [Bound] private TileProgresssBarComponent tilePrefab = null!;
    private readonly List<TileProgresssBarComponent> pool = [];

    public float TileWidth { get; set; } = 100;
    public float RewardWidth { get; set; } = 160;

    /// <summary>The tile of a point, and its reward when it has one.</summary>
    public TileProgresssBarComponent this[int point] => pool[point - 1];

    /// <param name="totalUnits">How many points there are.</param>
    /// <param name="greenUnits">How many points are won.</param>
    /// <param name="rewards">Rewards by the point that reaches them.</param>
    /// <param name="onCollectClicked">Called for a tap on a reward that is ready; without it, the tap shows more of the reward.</param>
    public void SetProgress(int totalUnits, int greenUnits, IReadOnlyDictionary<int, TileReward> rewards, Action? onCollectClicked = null)
    {
        Views.ShowEach(Enumerable.Range(1, totalUnits), pool, (point, tile) =>
        {
            tile.Type = point <= greenUnits ? TileType.Green : TileType.Gray;
            var hasReward = rewards.TryGetValue(point, out var reward);
            tile.Frame.Width = hasReward ? RewardWidth : TileWidth;
            tile.Reward.Object.SetActive(hasReward);
            tile.rewardDescription.Text = hasReward ? $"{reward.Number}" : "";
            if (hasReward) tile.Reward.Init(reward, onCollectClicked);
        }, () => Views.Copy(tilePrefab, Object));
    }

    /// <summary>Scrolls from the end of the row back to the tile that lies so many tiles before a point.</summary>
    public void ScrollFromEndToTileOffset(int point, int offset, float duration)
    {
        if (Object.GetComponentInParent<ScrollView>() is not { } scrollRect || pool.Count == 0) return;
        scrollRect.Offset = scrollRect.Range;
        scrollRect.ScrollToTargetObject(pool[Math.Clamp(point - 1 - offset, 0, pool.Count - 1)].Object, duration);
    }

    private static (TileType From, TileType To) LooksOf(TileTransitionState state) => state switch
    {
        TileTransitionState.ProgressToLoss => (TileType.Green, TileType.Red),
        TileTransitionState.LossToGray => (TileType.Red, TileType.Gray),
        TileTransitionState.LossToProgress => (TileType.Red, TileType.Green),
        _ => (TileType.Gray, TileType.Green),
    };

    /// <summary>Changes the look of a number of tiles, one after the other: tiles are won from the start of the row, and lost from its end.</summary>
    public IEnumerator AnimateTilesTransition(TileTransitionState transitionState, float totalDuration, int tilesToConvert = int.MaxValue)
    {
        var (from, to) = LooksOf(transitionState);
        var changing = TilesOf(from);
        if (transitionState is TileTransitionState.ProgressToLoss or TileTransitionState.LossToGray) changing.Reverse();
        foreach (var tile in changing.Take(tilesToConvert))
        {
            yield return Wait.Seconds(totalDuration / Math.Min(tilesToConvert, changing.Count));
            Object.GetComponentInParent<ScrollView>()?.EnsureVisibility(tile.Object, ScrollTime);
            tile.Type = to;
            tile.Face.Scale = new(1, 1.5f);
            tile.Face.Scale(1, Pop).Ease(Ease.OutBack);
        }
    }

    /// <summary>Fades the tiles of lost points, the last one first.</summary>
    public IEnumerator AnimateRedTilesFromEndToStart(float totalDuration)
    {
        var lost = TilesOf(TileType.Red);
        lost.Reverse();
        foreach (var tile in lost) yield return tile.FadeToGray(totalDuration / lost.Count);
    }

    private List<TileProgresssBarComponent> TilesOf(TileType type) => [.. pool.Where(tile => tile.Object.ActiveSelf && tile.Type == type)];
}

/// <summary>The tile of one point.</summary>
public sealed class TileProgresssBarComponent : Component
{
    [Bound] public Frame Face = null!;
    [Bound] public TileProgressRewardObj Reward = null!;
    [Bound] public Label rewardDescription = null!;
    [Bound] private CanvasGroup redImage = null!;

    public TileType Type
    {
        get;
        set
        {
            field = value;
            Face.Object.GetComponent<Looks>()!.Set("won", value == TileType.Green);
            Tweens.Kill(redImage);
            redImage.Object.SetActive(value == TileType.Red);
            redImage.Opacity = 1;
        }
    } = TileType.Gray;

    public Tween FadeToGray(float duration) => redImage.Fade(0, duration).Ease(Ease.Linear).OnComplete(() => Type = TileType.Gray);
}

/// <summary>The reward of a point: a tap collects it when it's ready, or shows more of it. Where a point brings nothing it's hidden.</summary>
public sealed class TileProgressRewardObj : Component
{
    [Bound] private Picture RewardImage = null!, collectedUI = null!;
    private TokkaraPassReward? reward_;
    private Action? _collectAction;
    private RewardStatus _rewardStatus;

    public Button Button => GetComponent<Button>()!;

    public void Init(TileReward reward, Action? collectAction)
    {
        (_collectAction, _rewardStatus) = (collectAction, reward.Status);
        // The last of several rewards is the greatest.
        reward_ = TokkaraPassReward.DeserializeBulk(reward.Reward).LastOrDefault();
        Object.SetActive(reward_ != null);
        if (reward_ != null) RewardImage.Art = RewardRendererHelper.GetRenderValues(reward_).Art;
        UpdateRewardStatusUI(reward.Status);
    }

    private void UpdateRewardStatusUI(RewardStatus status)
    {
        var looks = GetComponent<Looks>()!;
        looks.Set("ready", status == RewardStatus.AVAILABLE);
        looks.Set("collected", status == RewardStatus.COLLECTED);
        collectedUI.Object.SetActive(status == RewardStatus.COLLECTED);
    }

    private void OnClaimClick()
    {
        if (_rewardStatus == RewardStatus.AVAILABLE && _collectAction != null) _collectAction();
        else if (reward_ == null || !RewardPreviewHandler.TryShowPreview(reward_)) SoundManager.Instance.PlayClickSound();
    }
}
