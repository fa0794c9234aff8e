using System.Numerics;

namespace Duzu;

/// <summary>The tabs of the referral programme: at the foot of an upright window, at the side of a broad one.</summary>
public sealed class PopupTabs : Component
{
    private const float BarSlides = .5f, TipGap = 20, TipLip = 12;

    [Bound] private SceneObject Rail = null!;
    [Bound] private ReddotNotif TaskBadge = null!, InviteBadge = null!;
    [Bound] private Toggle TaskTab = null!, InviteTab = null!, StoreTab = null!;

    [Bound] private VerticalJumpAnimation Tip = null!;
    [Bound] private Frame TipArrow = null!;
    [Bound] private Label TipText = null!;

    private bool isVisible_ = true;
    private PopupTabType? tipOf_;
    private Action? open_;

    public Toggle this[PopupTabType tab] => tab switch { PopupTabType.TASK => TaskTab, PopupTabType.INVITE => InviteTab, _ => StoreTab };
    public PopupTabType CurrentTab => TaskTab.IsOn ? PopupTabType.TASK : StoreTab.IsOn ? PopupTabType.STORE : PopupTabType.INVITE;

    public void Init(Action<PopupTabType> listener)
    {
        foreach (var tab in Enum.GetValues<PopupTabType>()) this[tab].Changed += isOn => { if (isOn) listener(tab); };
    }

    /// <summary>Opens a tab; false when it's open already.</summary>
    public bool ActivateTab(PopupTabType tab)
    {
        if (CurrentTab == tab && this[tab].IsOn) return false;
        this[tab].IsOn = true;
        return true;
    }

    /// <summary>Shows a tip at a tab, which bobs until the tab is open.</summary>
    /// <param name="open">Called when the tip is pressed.</param>
    public void ShowTip(PopupTabType tab, string token, Action open)
    {
        if (CurrentTab == tab) return;
        (tipOf_, open_) = (tab, open);
        TipText.UpdateTokenAndRefresh(token);
        Tip.Object.SetParent(this[tab].Object, keepPlace: false);
        PlaceTip();
        Tip.Object.SetActive(true);
        Tip.StartAnimation();
    }

    /// <param name="tab">The tab that is open now; null when the popup closes.</param>
    public void HideTip(PopupTabType? tab)
    {
        if (tab != null && tab != tipOf_) return;
        tipOf_ = null;
        Tip.Object.SetActive(false);
    }

    private void OnTipClicked()
    {
        SoundManager.Instance.PlayClickSound();
        open_?.Invoke();
    }

    /// <summary>Places the tip above its tab and within the screen, or at the rail.</summary>
    private void PlaceTip()
    {
        if (tipOf_ is not { } tab) return;
        var (isBroad, side) = (Rail.ActiveSelf, tab == PopupTabType.TASK ? 0 : 1);
        TipArrow.Object.SetActive(!isBroad);
        // The rail has room below the last tab. Beside that tab are pictures of people.
        var isBelow = isBroad && tab == PopupTabType.STORE;
        Tip.GetComponent<Looks>()!.Set("narrow", isBelow);
        if (isBelow) Put(Tip.Frame, new(0, 0), new(0, 1), new(4, 0));
        else if (isBroad) Put(Tip.Frame, new(1, .5f), new(0, .5f), new(TipGap, 0));
        else
        {
            Put(Tip.Frame, new(side, 1), new(side, 0), new(side == 0 ? TipGap : -TipGap, 2 * TipGap));
            Put(TipArrow, new(side, 0), new(.5f, 1), new((side == 0 ? 1 : -1) * (this[tab].Frame.Width / 2 - TipGap), TipLip));
        }
    }

    private static void Put(Frame what, Vector2 anchor, Vector2 pivot, Vector2 place) =>
        (what.AnchorMin, what.AnchorMax, what.Pivot, what.AnchoredPosition) = (anchor, anchor, pivot, place);

    public void ShowBadges(int rewards, int friends)
    {
        TaskBadge.UpdateNum(rewards);
        InviteBadge.UpdateNum(friends);
    }

    /// <summary>Slides the whole bar out, or in again.</summary>
    public void SetVisible(bool isVisible, bool withAnimation = false)
    {
        Tweens.Kill(Frame);
        isVisible_ = isVisible;
        var place = isVisible ? default : 1.5f * (Rail.ActiveSelf ? new Vector2(-Frame.Width, 0) : new(0, -Frame.Height));
        if (withAnimation) Frame.MoveAnchored(place, BarSlides).Ease(Ease.OutBack);
        else Frame.AnchoredPosition = place;
    }

    protected override void OnRectChanged()
    {
        SetVisible(isVisible_);
        PlaceTip();
    }
}
