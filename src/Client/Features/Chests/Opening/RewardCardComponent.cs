using System.Numerics;

namespace Duzu;

/// <summary>A small card in the row of all that is in a chest. It lies face down until its reward has been seen.</summary>
public sealed class RewardCardComponent : Component
{
    private const float WayTime = .3f, PopTime = .4f, Small = .8f;

    [Bound] private GenericRewardIconCard Face = null!;
    [Bound] private SceneObject Back = null!;
    [Bound] private Frame Sides = null!;

    /// <summary>The card's place among the others.</summary>
    public (Vector2 Place, float Scale) Home { get; set; }

    public void HideCards()
    {
        Face.Object.SetActive(false);
        Back.SetActive(true);
    }

    public void InitializeCard(TokkaraPassReward reward)
    {
        Face.SetReward(reward);
        Face.Object.SetActive(true);
        Back.SetActive(false);
        Sides.Scale = new(Small);
        Sides.Scale(1, PopTime).Ease(Ease.OutElastic).Target(this);
    }

    /// <summary>Lets the card fly to its own place from where its reward was seen.</summary>
    public void ComeFrom((Vector2 Place, float Scale) from)
    {
        Object.MoveToFront();
        (Frame.LocalPosition, Frame.Scale) = (from.Place, new(from.Scale));
        GoHome();
    }

    public void GoHome()
    {
        Frame.Scale(Home.Scale, WayTime).Target(this);
        Frame.MoveLocal(Home.Place, WayTime).Target(this);
    }

    /// <summary>Puts the card into its own place at once.</summary>
    public void StayHome()
    {
        Tweens.Kill(this);
        (Frame.LocalPosition, Frame.Scale, Sides.Scale) = (Home.Place, new(Home.Scale), Vector2.One);
    }
}
