using System.Numerics;

namespace Duzu;

/// <summary>The way from one page of the programme to the next: at the foot upright, at the side of a broad window.</summary>
public sealed class PopupTabs : Component
{
    private const float BarSlides = .5f, TipGap = 20, TipLip = 12;
    public const float BarHeight = 192, RailWidth = 210;

    [Bound] private SceneObject Bar = null!, Rail = null!;
    [Bound] private ReddotNotif TaskBadge = null!, InviteBadge = null!;
    [Bound] private Toggle TaskTab = null!, InviteTab = null!, StoreTab = null!;

    [Bound] private VerticalJumpAnimation Tip = null!;
    [Bound] private Frame TipArrow = null!;
    [Bound] private Label TipText = null!;

    private Vector2 home_, away_;
    private PopupTabType? tipOf_;
    private Action? open_;

    public Toggle this[PopupTabType tab] => tab switch { PopupTabType.TASK => TaskTab, PopupTabType.INVITE => InviteTab, _ => StoreTab };
    public PopupTabType CurrentTab => TaskTab.IsOn ? PopupTabType.TASK : StoreTab.IsOn ? PopupTabType.STORE : PopupTabType.INVITE;

    public void Init(Action<PopupTabType> listener)
    {
        foreach (var tab in Enum.GetValues<PopupTabType>()) this[tab].Changed += isOn => { if (isOn) listener(tab); };
    }

    /// <summary>False when it was the one already.</summary>
    public bool ActivateTab(PopupTabType tab)
    {
        if (CurrentTab == tab && this[tab].IsOn) return false;
        this[tab].IsOn = true;
        return true;
    }

    /// <summary>Bobs at a tab until that is open.</summary>
    /// <param name="open">When it's pressed.</param>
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

    /// <param name="tab">Now open; null when the popup closes.</param>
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

    /// <summary>Above its tab and within the screen, or at the rail.</summary>
    private void PlaceTip()
    {
        if (tipOf_ is not { } tab) return;
        var (isBroad, side) = (Rail.ActiveSelf, tab == PopupTabType.TASK ? 0 : 1);
        TipArrow.Object.SetActive(!isBroad);
        // Below the last tab is room on the rail: beside it stand people.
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

    /// <summary>The whole bar slides out, or in again.</summary>
    public void SetVisible(bool isVisible, bool withAnimation = false)
    {
        Tweens.Kill(Frame);
        var place = isVisible ? home_ : away_;
        if (withAnimation) Frame.MoveAnchored(place, BarSlides).Ease(Ease.OutBack);
        else Frame.AnchoredPosition = place;
    }

    /// <param name="isBroad">At the side.</param>
    /// <param name="popup">Its size.</param>
    /// <param name="left">Where the tabs at the foot begin, and the room that they have.</param>
    public void Arrange(bool isBroad, Vector2 popup, float left, float room, float top)
    {
        Bar.SetActive(!isBroad);
        Rail.SetActive(isBroad);
        if (isBroad) Frame.Put(0, 0, RailWidth, popup.Y);
        else Frame.Put(0, popup.Y - BarHeight, popup.X, BarHeight);
        (home_, away_) = (Frame.AnchoredPosition, Frame.AnchoredPosition - 1.5f * (isBroad ? new Vector2(RailWidth, 0) : new(0, BarHeight)));
        foreach (var (i, tab) in new[] { TaskTab, InviteTab, StoreTab }.Index())
            if (isBroad) tab.Frame.Put(0, top + i * 240, RailWidth, BarHeight);
            else tab.Frame.Put(left + i * room / 3, 0, room / 3, BarHeight);
        PlaceTip();
    }
}
