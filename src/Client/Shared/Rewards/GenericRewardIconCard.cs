namespace Duzu;

/// <summary>One reward as a card: its picture on the colour of its rarity, and its amount or name.</summary>
public class GenericRewardIconCard : Component
{
    /// <summary>The parts that small cards do without.</summary>
    [Bound(Optional = true)] private Picture? Card = null, Mark = null;
    [Bound(Optional = true)] private Label? Kind = null;
    [Bound] private Picture rewardImage = null!;
    [Bound] private Label rewardTextComp = null!;

    /// <summary>Whether the card has room for a number or a name, and not for both.</summary>
    public bool IsSmall { get; set; }

    /// <param name="reward">What it is.</param>
    /// <param name="art">A picture of its own, as tokens of events have; empty for the usual one.</param>
    public virtual void SetReward(TokkaraPassReward reward, string art = "")
    {
        var look = RewardRendererHelper.GetRenderValues(reward);
        if (IsSmall) look = look with { Text = look.Number };
        if (Card != null) Card.Art = $"Art/reward-card-{(look.Rarity.Length > 0 ? look.Rarity : "COMMON").ToLowerInvariant()}";
        if (Mark != null) Mark.Art = look.Mark;
        Mark?.Object.SetActive(look.Mark.Length > 0);
        RewardRendererHelper.ShowKind(look, Kind);
        RewardRendererHelper.Apply(art.Length > 0 ? look with { Art = art } : look, rewardImage, rewardTextComp);
    }

    protected void ShowName(string token) => rewardTextComp.UpdateTokenAndRefresh(token);
}
