namespace Duzu;

/// <summary>A reward in a bubble: its picture, and below it how much of it there is or how long it is lent. A tap tells more.</summary>
public sealed class RewardIconCard : Component
{
    private const float UntilFirstBreath = 2.2f, Breath = 1, Largest = 1.065f;

    [Bound] private Picture rewardImage = null!;
    [Bound] private Label rewardTextComp = null!, RentTimerText = null!;
    [Bound] private SceneObject RentTimerObj = null!, WhiteRays = null!;
    private Action? onClickButton;

    /// <param name="assetData">The reward.</param>
    /// <param name="showBgWhiteRay">Whether it shines.</param>
    /// <param name="onClickAction">Called when the player looks at it.</param>
    public void SetReward(TokkaraPassReward assetData, bool showBgWhiteRay, Action? onClickAction)
    {
        var isRent = assetData.rentedAsset != null;
        RewardRendererHelper.Apply(RewardRendererHelper.GetRenderValues(assetData), rewardImage, rewardTextComp);
        WhiteRays.SetActive(showBgWhiteRay);
        RentTimerObj.SetActive(isRent);
        rewardTextComp.Object.SetActive(!isRent);
        if (isRent) RentTimerText.Text = LobbyCard.TimeText(assetData.rentedAsset!.rentDur / 1000);
        onClickButton = () =>
        {
            if (RewardPreviewHandler.TryShowPreview(assetData, new("popup", 1, "event__reward_preview", "", "", "", ""))) onClickAction?.Invoke();
        };
    }

    /// <summary>Lets the card breathe, after a while.</summary>
    public void EnableAnimation(float animDelay)
    {
        Tweens.Kill(Frame);
        Frame.Scale = new(1);
        Frame.Scale(Largest, Breath).Delay(animDelay + UntilFirstBreath).Yoyo();
    }

    protected override void OnDisabled() => Tweens.Kill(Frame);

    private void OnClick() => onClickButton?.Invoke();
}
