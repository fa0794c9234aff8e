using System.Collections;

namespace Duzu;

/// <summary>What a <see cref="ProgressNotification"/> shows of a feature's progress.</summary>
public sealed class BaseProgressionInfo : NotifcationUIInfo
{
    public long from, to, max;
    public string title_token = "", milestonText = "", secondProgressionToken = "";
    /// <summary>The picture of the feature, by its path.</summary>
    public string featureSprite = "";

    internal override int Popup => POPUPS.PROGRESS_NOTIF_TOASTER;
}

/// <summary>A banner with a bar that runs from an old value to a new one.</summary>
public sealed class ProgressNotification : InGameNotifBase
{
    [Bound] public Frame BlueProgressBar = null!, progressBarMaxSize = null!;
    [Bound] public Label MilestoneProgress = null!, Progression = null!, Title = null!;
    [Bound] public Picture FeatureIcon = null!;

    public override void Initialize(NotifcationUIInfo notification)
    {
        var info = (BaseProgressionInfo)notification;
        Progression.UpdateTextAndRefresh($"{Utils.GetShortNumber(info.to)}/{Utils.GetShortNumber(info.max)}");
        TaskNameFormatter.UpdateTextAndRefresh(Title, info.title_token);
        MilestoneProgress.UpdateTextAndRefresh(info.milestonText);
        FeatureIcon.Art = info.featureSprite;
        float Part(long value) => info.max <= 0 ? 0 : Math.Clamp((float)value / info.max, 0, 1);
        // The bar has no size before the banner is first shown.
        var filled = Part(info.from);
        Tween.To(() => filled, part => BlueProgressBar.Width = (filled = part) * progressBarMaxSize.Width, Part(info.to), 1.5f).Ease(Ease.Linear)
            .Target(BlueProgressBar);
        if (info.secondProgressionToken.Length > 0) StartRoutine(SecondText(info.secondProgressionToken));
    }

    private IEnumerator SecondText(string token)
    {
        yield return Wait.RealSeconds(.7f);
        Progression.UpdateAlpha(0);
        Progression.UpdateTokenAndRefresh(token);
        Progression.Fade(1, 1).CompleteWhenStopped();
    }
}
