namespace Duzu;

/// <summary>A medal shines in the middle with the star that it has won, and shrinks into its card.</summary>
public sealed class CenterClaimBadge : Component
{
    private const float GrowTime = .35f, StarTime = .26f, ShineTime = .9f, ShrinkTime = .5f;
    private static readonly string[] sounds_ = [SOUNDS.ACHIEVEMENT_BADGE_1, SOUNDS.ACHIEVEMENT_BADGE_2, SOUNDS.ACHIEVEMENT_BADGE_3];

    [Bound] private Picture Medal = null!;
    [Bound] private SceneObject Rays = null!;
    [Bound] private Picture[] Star = null!;

    /// <param name="onCard">The medal on the card.</param>
    /// <param name="stars">How many stars it has, with the new one.</param>
    /// <param name="popup">The popup with the card.</param>
    internal async Task Shine(Picture onCard, int stars, PopupShowing popup)
    {
        Medal.Art = onCard.Art;
        foreach (var (i, star) in Star.Index())
        {
            star.Art = i < stars - 1 ? "Art/star" : "Art/star-empty";
            if (i >= stars) star.Color = star.Color.WithAlpha(120);
        }
        Frame.Scale = new(.3f);
        _ = Rays.Frame.Rotate(-90, GrowTime + StarTime + ShineTime + ShrinkTime);
        await Frame.Scale(1, GrowTime).Ease(Ease.OutBack);

        var won = Star[stars - 1];
        won.Art = "Art/star";
        // With the last star the sounds of all three are heard.
        for (var i = stars == Star.Length ? 0 : stars - 1; i < stars; i++)
        {
            SoundManager.Instance.PlaySound(sounds_[i], SOUNDPOOL.ACHIEVEMENTS);
            Utils.PunchScale(Star[i].Object, .5f, StarTime);
            await Tween.Call(StarTime, static () => { });
        }
        await Tween.Call(ShineTime, static () => { });
        if (!popup.IsOpen || !onCard.Exists() || !onCard.Object.IsActive) return;
        SoundManager.Instance.PlaySound(SOUNDS.ACHIEVEMENT_WOOSH, SOUNDPOOL.ACHIEVEMENTS);
        Rays.SetActive(false);
        var size = onCard.Frame.Box.Height / Medal.Frame.Height;
        // The medal isn't in the middle of this view: the stars stand below it.
        var place = onCard.Frame.Position - (Medal.Frame.Position - Frame.Position) * size;
        await new Sequence().Append(Frame.Move(place, ShrinkTime).Ease(Ease.InOutQuad)).Join(Frame.Scale(size, ShrinkTime).Ease(Ease.InQuad));
        Utils.PunchScale(onCard.Object, .15f, .3f);
    }
}
