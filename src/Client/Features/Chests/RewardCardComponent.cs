using System.Numerics;

namespace Duzu;

/// <summary>A card that lies face down until its reward is shown.</summary>
public sealed class RewardCardComponent : Component
{
    private const float HalfTurn = .13f, WayTime = .32f;

    [Bound] private GenericRewardIconCard Face = null!;
    [Bound] private SceneObject Back = null!;
    [Bound] private Frame Sides = null!;

    public TokkaraPassReward Reward { get; private set; } = null!;
    public string Rarity { get; private set; } = "";
    /// <summary>Something to own, and not only more of what everybody has.</summary>
    public bool IsThing => Reward.type is not (TokkaraPassReward.RewardType.fragments or TokkaraPassReward.RewardType.coins or TokkaraPassReward.RewardType.cash or TokkaraPassReward.RewardType.xp);
    /// <summary>Where it lies among the others.</summary>
    public (Vector2 Place, float Scale) Home { get; set; }

    private static readonly string[] rarities_ = ["COMMON", "RARE", "EPIC", "LEGENDARY"];

    /// <summary>A card for each reward, the best last.</summary>
    public static IEnumerable<RewardCardComponent> Deal(IEnumerable<TokkaraPassReward> rewards, Func<RewardCardComponent> make) => rewards.Select(reward =>
    {
        var card = make();
        card.Set(reward);
        return card;
    }).OrderBy(card => card.IsThing).ThenBy(card => Array.IndexOf(rarities_, card.Rarity));

    private void Set(TokkaraPassReward reward)
    {
        Reward = reward;
        Rarity = RewardRendererHelper.GetRenderValues(reward).Rarity;
        Face.SetReward(reward);
        Show(false);
    }

    private void Show(bool open)
    {
        Face.Object.SetActive(open);
        Back.SetActive(!open);
    }

    /// <summary>Shows what it is.</summary>
    public void Open() => new Sequence().Append(Sides.Scale(new Vector2(0, 1.06f), HalfTurn).Ease(Ease.InQuad)).Append(() => Show(true)).Append(Sides.Scale(1, HalfTurn).Ease(Ease.OutBack)).Target(this);

    public Tween AnimateCard(Vector2 place, float scale)
    {
        Frame.Scale(scale, WayTime).Ease(Ease.OutBack);
        return Frame.MoveLocal(place, WayTime).Ease(Ease.OutCubic);
    }

    public Tween GoHome() => AnimateCard(Home.Place, Home.Scale);

    /// <summary>It lies open in its place, at once.</summary>
    public void Finish()
    {
        Tweens.Kill(this);
        Tweens.Kill(Object);
        (Frame.LocalPosition, Frame.Scale, Sides.Scale) = (Home.Place, new(Home.Scale), Vector2.One);
        Show(true);
    }
}
