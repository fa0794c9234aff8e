using System.Numerics;

namespace Duzu;

/// <summary>The finish: each cup hangs over the lane of whoever would win it, and glides on when somebody else comes to that place.</summary>
public sealed class FinishLineTrack : Component
{
    private const float TrophyAnimationDuration = 2, ShownFor = 3, Near = 1.2f, Far = .8f, Edge = 16;

    /// <summary>The last first, so that the first is drawn above the others.</summary>
    [Bound] private Button[] Trophies = null!;
    [Bound] private SceneObject RewardsPreview = null!, Glow = null!;
    [Bound] private Button Card = null!;

    private readonly List<Button> cards_ = [];
    private JSONNode[] rewards_ = [];
    private readonly float[] places_ = new float[3];
    private int open_ = -1;

    /// <summary>Somebody is about to come in.</summary>
    public bool IsNear
    {
        set
        {
            Glow.SetActive(value);
            if (value) GetComponent<Animator>()!.Play("Near");
        }
    }

    private Frame this[int rank] => Trophies[^rank].Frame;

    protected override void OnCreated()
    {
        for (var rank = 1; rank <= Trophies.Length; rank++)
        {
            var index = rank - 1;
            Trophies[^rank].Clicked += () => OnInfoButtonClicked(index);
        }
    }

    public void InitFinishLine(JSONNode[] rewards)
    {
        rewards_ = rewards;
        for (var rank = 1; rank <= Trophies.Length; rank++) this[rank].Object.SetActive(rank <= rewards.Length);
        HideInfoReward();
        IsNear = false;
    }

    /// <param name="lanes">The middles of the lanes of the first, the second and the third, from the left.</param>
    /// <param name="isAtOnce">Nobody has moved.</param>
    public void ShuffleTrophies(IReadOnlyList<float> lanes, bool isAtOnce = false)
    {
        for (var i = 0; i < Math.Min(lanes.Count, Trophies.Length); i++)
        {
            if (!isAtOnce && places_[i] == lanes[i]) continue;
            places_[i] = lanes[i];
            var trophy = this[i + 1];
            Tweens.Kill(trophy);
            trophy.Scale = new(1);
            if (isAtOnce)
            {
                trophy.AnchoredPosition = trophy.AnchoredPosition with { X = lanes[i] };
                continue;
            }
            trophy.MoveAnchoredX(lanes[i], TrophyAnimationDuration).Ease(Ease.OutQuad).RealTime();
            // One passes before the other.
            new Sequence().Append(trophy.Scale(i % 2 == 0 ? Near : Far, TrophyAnimationDuration / 2).Ease(Ease.OutSine)).Append(trophy.Scale(1, TrophyAnimationDuration / 2).Ease(Ease.InSine));
        }
    }

    private void OnInfoButtonClicked(int index)
    {
        SoundManager.Instance.PlayClickSound();
        var opens = open_ != index;
        TW.StatsController.CountV2("popup", index, opens ? "open" : "close", "race_event", "reward_tootip");
        HideInfoReward();
        if (!opens || rewards_.ElementAtOrDefault(index) is not { } reward) return;
        open_ = index;
        foreach (var card in cards_) card.Object.Destroy();
        cards_.Clear();
        foreach (var part in TokkaraPassReward.DeserializeBulk(reward))
        {
            var card = Views.Copy(Card, RewardsPreview);
            card.Object.GetComponentInChildren<GenericRewardIconCard>(true)!.SetReward(part);
            card.Clicked += () => RewardPreviewHandler.TryShowPreview(part);
            cards_.Add(card);
        }
        RewardsPreview.SetActive(true);
        var room = cards_.Count * (Card.Frame.Width + 12) / 2 + Edge;
        RewardsPreview.Frame.AnchoredPosition = new(Math.Clamp(this[index + 1].AnchoredPosition.X, room, Math.Max(room, Frame.Width - room)), RewardsPreview.Frame.AnchoredPosition.Y);
        Schedule(HideInfoReward, ShownFor);
    }

    private void HideInfoReward()
    {
        CancelAll();
        open_ = -1;
        RewardsPreview.SetActive(false);
    }
}
