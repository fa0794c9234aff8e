using SkiaSharp;
using Vantor;

namespace Duzu;

/// <summary>One reward: picture, amount or name, and whether it's rented.</summary>
public sealed class GenericRewardIconCard : Component
{
    [Bound(Optional = true)] private SceneObject? spinner = null;
    [Bound(Optional = true)] private Label? rewardTextComp = null;
    [Bound(Optional = true)] private Picture? rewardImage = null;
    [Bound(Optional = true)] private SceneObject? rentIcon = null;
    private Action? onClickButton;

    public bool isSpinnerActive { get; private set; }

    public void SetReward(RewardAssetData reward)
    {
        onClickButton = reward.PreviewCallback;
        rentIcon?.SetActive(reward.rentExpiry != -1);
        if (rewardImage != null)
        {
            rewardImage.Enabled = reward.RewardSprite != null;
            rewardImage.Image = reward.RewardSprite;
        }
        if (rewardTextComp == null) return;
        // One of a thing is told by its name.
        var text = reward.Quantity is "" or "1" ? reward.LocalizationToken : reward.Quantity;
        rewardTextComp.Object.SetActive(text != "");
        if (text != "") rewardTextComp.UpdateTokenAndRefresh(text);
    }

    /// <summary>The picture comes back with the next reward.</summary>
    public void SetSpinner(bool show)
    {
        if (spinner == null) return;
        isSpinnerActive = show;
        spinner.SetActive(show);
        if (show) Utils.ShowSpinner(spinner);
        else Utils.HideSpinner(spinner);
        if (show && rewardImage != null) rewardImage.Enabled = false;
    }

    public void SetScale(float scaleMultiplier)
    {
        if (rewardImage != null) rewardImage.Frame.Scale = new(scaleMultiplier > 0 ? scaleMultiplier : 1);
    }

    public void OnClick() => onClickButton?.Invoke();
}

/// <summary>A bare picture of a reward.</summary>
public sealed class RewardIcon : Component
{
    [Bound] private Picture packImg = null!;

    public void Init(SKImage? sprite) => packImg.Image = sprite;

    /// <summary>A width or height of 0 stays as it is.</summary>
    public void SetSizeAndPosition(float width, float height, float xOffset, float yOffset)
    {
        Frame.Size = new(width == 0 ? Frame.Width : width, height == 0 ? Frame.Height : height);
        Frame.AnchoredPosition = new(xOffset, yOffset);
    }
}
