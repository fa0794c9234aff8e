using System.Collections;
using System.Numerics;

namespace Duzu;

public sealed class BaseProgressionInfo
{
    public long from, to, max;
    public string title_token = "", milestonText = "", secondProgressionToken = "";
    /// <summary>The picture of the feature, by its path.</summary>
    public string featureSprite = "";
}

/// <summary>A banner that comes down from the top edge, stays a while and goes back up.</summary>
public abstract class InGameNotifBase : PopupBase, IPopupDisable
{
    private const float Stay = 3;
    private Vector2? notifFinalPos_;
    private Tween? tween;

    public void close() => Hide();

    public void SlideIn()
    {
        Object.SetActive(true);
        // Its place and height count from the first picture on.
        Object.LayoutRebuild();
        var rest = notifFinalPos_ ??= Frame.LocalPosition;
        Frame.LocalPosition = rest + new Vector2(0, Frame.Height);
        tween = Frame.MoveLocal(rest, .4f).CompleteWhenStopped().OnComplete(() => Schedule("slideOut", SlideOut, Stay));
    }

    private void SlideOut()
    {
        var rest = notifFinalPos_ ??= Frame.LocalPosition;
        tween = Frame.MoveLocal(rest + new Vector2(0, Frame.Height), .25f).CompleteWhenStopped().OnComplete(Hide);
    }

    public void OnPopupDisable()
    {
        tween?.Kill();
        CancelAll();
    }
}

/// <summary>A banner with a bar that runs from an old value to a new one.</summary>
public class ProgressNotification : InGameNotifBase
{
    [Bound] public Frame BlueProgressBar = null!, progressBarMaxSize = null!;
    [Bound] public Label MilestoneProgress = null!, Progression = null!, Title = null!;
    [Bound] public Picture FeatureIcon = null!;

    public void Initialize(BaseProgressionInfo info)
    {
        Progression.UpdateTextAndRefresh($"{info.to}/{info.max}");
        Title.UpdateTextAndRefresh(info.title_token);
        MilestoneProgress.UpdateTextAndRefresh(info.milestonText);
        FeatureIcon.Art = info.featureSprite;
        float Part(long value) => info.max <= 0 ? 0 : Math.Clamp((float)value / info.max, 0, 1);
        // The bar has no size before the banner is first shown.
        var filled = Part(info.from);
        Tween.To(() => filled, part => BlueProgressBar.Width = (filled = part) * progressBarMaxSize.Width, Part(info.to), 1.5f).Ease(Ease.Linear).Target(BlueProgressBar);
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
