namespace Duzu;

/// <summary>The finish: each cup hangs over the lane of whoever would win it, and glides on when somebody else comes to that place.</summary>
public sealed class FinishLineTrack : Component
{
    private const float TrophyAnimationDuration = 2, Near = 1.2f, Far = .8f;

    /// <summary>The cups from the last place to the first, so that the first one is drawn above the others.</summary>
    [Bound] private Button[] trophies = null!;
    [Bound] private SceneObject Glow = null!;
    [Bound] private FirstPositionReward finalReward = null!;

    private JSONNode[] finalRewardsData = [];
    private readonly float[] places_ = new float[3];
    private int open_ = -1;

    /// <summary>Whether somebody is about to come in.</summary>
    public bool IsNear
    {
        set
        {
            Glow.SetActive(value);
            if (value) GetComponent<Animator>()!.Play("Near");
        }
    }

    private Frame this[int rank] => trophies[^rank].Frame;

    protected override void OnCreated()
    {
        for (var rank = 1; rank <= trophies.Length; rank++)
        {
            var index = rank - 1;
            trophies[^rank].Clicked += () => OnInfoButtonClicked(index);
        }
    }

    public void InitFinishLine(JSONNode[] rewards)
    {
        finalRewardsData = rewards;
        for (var rank = 1; rank <= trophies.Length; rank++)
        {
            this[rank].Object.SetActive(rank <= rewards.Length && Brings(rewards[rank - 1]));
            this[rank].Object.GetComponent<Picture>()!.Image = RaceLevelController.Instance.Assets.GetTrophy(rank);
        }
        HideInfoReward();
        IsNear = false;
    }

    /// <summary>Whether a place brings something: some may bring nothing although later ones do.</summary>
    private static bool Brings(JSONNode reward) => TokkaraPassReward.DeserializeBulk(reward).Count > 0;

    /// <param name="lanes">The middles of the lanes of the first, the second and the third, from the left.</param>
    /// <param name="isAtOnce">Whether the cups are there at once, as nobody has moved.</param>
    public void ShuffleTrophiesFromCurrent(IReadOnlyList<float> lanes, bool isAtOnce = false)
    {
        for (var i = 0; i < Math.Min(lanes.Count, trophies.Length); i++)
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
            ApplyDepthScale(i, trophy);
        }
    }

    /// <summary>Makes a cup larger or smaller for a moment, so that one seems to pass in front of another.</summary>
    private static void ApplyDepthScale(int index, Frame trophy) =>
        new Sequence().Append(trophy.Scale(index % 2 == 0 ? Near : Far, TrophyAnimationDuration / 2).Ease(Ease.OutSine))
            .Append(trophy.Scale(1, TrophyAnimationDuration / 2).Ease(Ease.InSine));

    private void OnInfoButtonClicked(int index)
    {
        SoundManager.Instance.PlayClickSound();
        var opens = open_ != index || !finalReward.IsRewardVisible;
        TW.StatsController.CountV2("popup", index, opens ? "open" : "close", "race_event", "reward_tootip");
        HideInfoReward();
        if (opens) ShowReward(index);
    }

    /// <summary>Shows what the first one wins, by itself.</summary>
    public void ShowFinalRewards() => ShowReward(0);

    private void ShowReward(int index)
    {
        if (finalRewardsData.ElementAtOrDefault(index) is not { } reward || !Brings(reward)) return;
        open_ = index;
        finalReward.Init(new() { Rewards = reward, ShowBgWhiteRays = true });
        finalReward.SetArrowTarget(this[index + 1]);
        finalReward.SetRewardState(true);
    }

    private void HideInfoReward()
    {
        open_ = -1;
        finalReward.SetRewardState(false);
    }
}
