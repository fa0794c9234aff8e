namespace Duzu;

/// <summary>One tier of the season: its number on the way, and its reward on every track.</summary>
public sealed class TokkaraPassStageCard : Component
{
    [Bound] private Picture Badge = null!;
    [Bound] private Label Number = null!;
    [Bound] private Frame Done = null!;
    [Bound] private SceneObject Milestone = null!;
    [Bound] private PassRewardCell[] Reward = null!;
    private int tier_;

    /// <summary>The way goes to the right.</summary>
    public bool IsSideways { get; set; }

    /// <param name="place">How far the player is, in tiers: 7.6.</param>
    public void Init(TokkaraPassData season, int tier, float place, Action<SEASONREWARDS, int, PassRewardCell> pressed)
    {
        tier_ = tier;
        Number.Text = $"{tier}";
        Milestone.SetActive(season.milestones.Contains(tier));
        foreach (var track in Enum.GetValues<SEASONREWARDS>())
        {
            var cell = Reward[(int)track];
            // The place beside it goes, too.
            cell.Object.Parent!.Parent!.SetActive(track != SEASONREWARDS.DIAMOND || season.isDiamondFeatureActive);
            if (TokkaraPassController.Instance.RewardOf(track, tier) is not { } reward) continue;
            cell.Init(reward, season.IsReady(track, tier) && tier <= place, season.Owns(track) && season.IsCollected(track, tier), season.Owns(track));
            cell.Pressed = () => pressed(track, tier, cell);
        }
        ShowWay(place);
    }

    /// <summary>The way runs from the middle between two tiers to the next.</summary>
    public void ShowWay(float place)
    {
        Badge.Art = tier_ > place ? "Art/tier-next" : tier_ > place - 1 ? "Art/tier-now" : "Art/tier-reached";
        var part = Math.Clamp(place - tier_ + .5f, 0, 1);
        Done.Object.SetActive(part > 0);
        if (IsSideways) Done.AnchorMax = Done.AnchorMax with { X = part };
        else Done.AnchorMin = Done.AnchorMin with { Y = 1 - part };
    }
}

/// <summary>One reward of a tier.</summary>
public sealed class PassRewardCell : Component
{
    [Bound] public Picture Icon = null!;
    [Bound] private Label Amount = null!;
    [Bound] private SceneObject Check = null!, Lock = null!;

    public Action? Pressed { get; set; }

    public void Init(TokkaraPassReward reward, bool isReady, bool isCollected, bool isOwned)
    {
        var look = RewardRendererHelper.GetRenderValues(reward);
        Icon.Art = look.Art;
        Amount.Text = look.Text;
        Amount.Object.SetActive(!isCollected && look.Text is not ("" or "x1"));
        Check.SetActive(isCollected);
        Lock.SetActive(!isOwned);
        var looks = GetComponent<Looks>()!;
        looks.Set("ready", isReady);
        looks.Set("collected", isCollected);
    }

    private void OnPressed() => Pressed?.Invoke();
}
