using System.Numerics;

namespace Duzu;

public enum AnimationType { ZoomInbounces, SlideInFromLeft, SlideInFromRight, SlideInFromTop, SlideInFromBottom }
public enum QueueShowPriority { LOW = 0, MEDIUM = 200, HIGH = 400 }
/// <summary>The layer of the popup scene that a popup is made in.</summary>
public enum CanvasType { MainCanvas, HeigthCanvas, BlockingCanvas, GenericCanvas }
public enum CloseButtonBehaviourType { Default, AppearAfterDelay }

/// <summary>A popup from its opening to its closing.</summary>
public readonly record struct PopupShowing(PopupComponent Popup, int Number)
{
    public bool IsOpen => Popup.Exists() && Popup.IsShownAs(Number);

    public void Hide()
    {
        if (IsOpen) PopupController.Instance.HidePopup(Popup);
    }
}

/// <summary>A popup's life on the screen: whether it shows, how it enters, how it is closed.</summary>
public class PopupComponent : Component
{
    private const float CloseButtonDelay = 3;
    /// <summary>Seconds after which a popup can have been seen.</summary>
    private const double SeenAfter = 1 / 3.0;

    // Set by the popup's view.
    public Button? CloseButton;
    public CloseButtonBehaviourType closeButtonBehaviour;
    public Button? OverLay;
    public SceneObject? Content;
    public bool AnimateOnLaunch = true;
    public bool HideOnBackButton = true;
    public bool HideOnOverlayTap = true;
    public bool DestroyOnHide;
    public bool ClickThrough;
    /// <summary>Whether the popup stays when all others are closed.</summary>
    public bool StaysOpen;
    public bool AwakeOnInstantiate = true;
    public bool AddToStaticPool;
    public CanvasType CanvasParent;
    public QueueShowPriority QueueShowPriority;
    public int PriorityScore;
    public AnimationType Animation;
    public float zoomAnimationStartScale = .3f;
    private const float Large = 1200, LargeStartScale = .86f;
    public float zoomAnimationDuration = .2f;
    public Ease zoomAnimationEaseType = Ease.OutBack;
    public string popupName = "";
    /// <summary>The names under which a press on the close button is counted; null for the popup's own name.</summary>
    public (string Kingdom, string Family, string Genus)? CloseTracking { get; set; }

    private Vector2 initialPosition_;
    private string popupNameNew = "";
    private bool overridenPriority;
    private int _showPriority;
    private Action showDel_, hideDel_, backDel_;
    private Action? hideActionFromPopup;
    private Canvas? thisCanvas;
    private CanvasGroup? thisCanvasGroup;
    internal bool stopEntryAnimation;

    public PopupComponent()
    {
        showDel_ = onShow;
        hideDel_ = onHide;
        backDel_ = () => { };
    }

    /// <summary>Whether the popup is open.</summary>
    public bool IsActive { get; private set; }
    private int showings_;
    /// <summary>The popup as it's open now. After a wait, this tells whether it's still open, and not closed and opened again for something else.</summary>
    public PopupShowing Showing => new(this, showings_);
    internal bool IsShownAs(int showing) => IsRunning && IsActive && showing == showings_;
    /// <summary>The place in the drawing order while it shows; 0 otherwise.</summary>
    public int Id { get; set; }
    public string PopupName { get => popupName; set => popupName = value; }
    public long ShowStartMs { get; set; }
    /// <summary>The <see cref="Clock.Frame"/> in which the popup was opened.</summary>
    internal long OpenedAt { get; set; }
    public TrackingData? PopUpTrackingData { get; private set; }
    public Action<bool>? QueueShowCallback { get; private set; }
    /// <summary>Whether the popup is a message, of which several can be open. Hidden, it goes back to the pool of messages.</summary>
    internal bool IsGeneric { get; set; }

    public int PopUpHashId => POPUPS.Hash(popupNameNew.Length > 0 ? popupNameNew : popupNameNew = Object.Name);

    public void SetCustomPopUpName(string name)
    {
        if (string.IsNullOrEmpty(name)) return;
        TWLogger.Log(Object.Name + " " + name);
        popupNameNew = name;
    }

    public void setTrackingData(TrackingData? data)
    {
        if (data != null && string.IsNullOrEmpty(data.kingdom)) data.kingdom = popupName;
        PopUpTrackingData = data;
    }

    public int ShowPriority
    {
        get => overridenPriority ? _showPriority : (int)QueueShowPriority + PriorityScore;
        set => _showPriority = value;
    }

    public void UpdateShowPriorityScore(QueueShowPriority priority, int score)
    {
        overridenPriority = true;
        _showPriority = (int)priority + score;
    }

    public void AddShowDelegate(Action? call) => showDel_ += call;
    public void AddHideDelegate(Action? call) => hideDel_ += call;
    public void RemoveHideDelegate(Action? call) => hideDel_ = (hideDel_ - call) ?? onHide;
    internal Action? HideCallBack => hideActionFromPopup;
    public void SetHideCallBack(Action? call) => hideActionFromPopup = call;
    public void SetQueueShowCallback(Action<bool>? call) => QueueShowCallback = call;
    public void AddBackDelegate(Action? call) => backDel_ += call;

    /// <summary>Runs what listens to the back key; true when the popup is to stay open.</summary>
    public bool CanHandleBack()
    {
        backDel_();
        return !HideOnBackButton;
    }

    protected override void OnCreated()
    {
        overridenPriority = false;
        _showPriority = (int)QueueShowPriority + PriorityScore;
        thisCanvas = GetComponent<Canvas>();
        thisCanvasGroup = GetComponent<CanvasGroup>();
        if (GetComponent<IPopupCommon>() is { } common) common.ParseData(DuzuCache.CommonPopupData);
        if (GetComponent<IPopupEnable>() is { } enable) showDel_ += enable is PopupBase content ? () => content.Fill(enable) : enable.OnPopupEnable;
        if (GetComponent<IPopupDisable>() is { } disable) hideDel_ += disable.OnPopupDisable;
        if (GetComponent<PopupBase>() is { } hidden) hideDel_ += hidden.OnHidden;
        if (Content != null) initialPosition_ = Content.Frame.LocalPosition;
    }

    protected override void OnStarted()
    {
        if (CloseButton != null)
        {
            // A view's own class may have begun to listen before.
            CloseButton.Clicked -= CloseButtonClicked;
            CloseButton.Clicked += CloseButtonClicked;
        }
        ChangeOverlayTapType(HideOnOverlayTap);
    }

    public void CloseButtonClicked()
    {
        var (kingdom, family, genus) = CloseTracking ?? (popupName, "", "");
        TW.StatsController.CountV2("button", 1, kingdom, "close", "", family, genus);
        HidePopup();
    }

    public void HidePopup()
    {
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_2, SOUNDPOOL.COMMON);
        PopupController.Instance.HidePopup(this);
    }

    public void ShowCloseButton(bool enableOverlayTap)
    {
        HideOnOverlayTap = enableOverlayTap;
        if (CloseButton == null) return;
        CloseButton.Interactable = true;
        CloseButton.Object.SetActive(true);
        AddCloseListener(CloseButtonClicked);
    }

    public void HideCloseButton()
    {
        if (CloseButton != null)
        {
            CloseButton.Interactable = false;
            CloseButton.Object.SetActive(false);
        }
        RemoveCloseListener();
        HideOnOverlayTap = false;
    }

    /// <summary>Adds a listener that is told once, however often it is added: some add it on every show.</summary>
    public void AddCloseListener(Action call)
    {
        foreach (var button in new[] { CloseButton, HideOnOverlayTap ? OverLay : null }.OfType<Button>())
        {
            button.Clicked -= call;
            button.Clicked += call;
        }
    }

    public void RemoveCloseListener()
    {
        CloseButton?.RemoveListeners();
        if (HideOnOverlayTap) OverLay?.RemoveListeners();
    }

    public void ChangeOverlayTapType(bool enable)
    {
        HideOnOverlayTap = enable;
        if (OverLay == null) return;
        OverLay.Clicked -= OnPressedBeside;
        if (enable) OverLay.Clicked += OnPressedBeside;
    }

    /// <summary>Does what the back key does, after a press beside the popup: it may collect what still waits.</summary>
    private void OnPressedBeside()
    {
        if (GetComponent<PopupBase>()?.OnBack() != true) HidePopup();
    }

    public void SetCanvasSorting()
    {
        if (thisCanvas != null) thisCanvas.Order = Id;
    }

    /// <summary>Hides a new instance: it's active but unseen until it is shown.</summary>
    public void HideOnInstantiate()
    {
        if (thisCanvasGroup != null) (thisCanvasGroup.Opacity, thisCanvasGroup.BlocksPointer) = (0, false);
        else Object.SetActive(false);
    }

    internal void ShowInternal()
    {
        SetCanvasSorting();
        if (popupName.Length == 0) popupName = Object.Name;
        TWLogger.Log("Halvik enabling popup ShowInternal " + popupName);
        Log.Tell(showDel_);
        if (!IsActive) return;
        PopupController.Instance.TellLobby(popupName, true, PopUpHashId);
        PopupController.Instance.TriggerPopUpViewStateEvent(popupName, true, PopUpHashId);
        Count(Utils.MillisecondsNow() - ShowStartMs, "show");
    }

    internal void HideInternal()
    {
        if (popupName.Length == 0) popupName = Object.Name;
        Count(1, "hide");
        TWLogger.Log("Halvik disabling popup HideInternal " + popupName);
        PopupController.Instance.TellLobby(popupName, false, PopUpHashId);
        var hash = PopUpHashId;
        var (callback, name) = (hideActionFromPopup, popupName);
        hideActionFromPopup = null;
        Log.Tell(hideDel_);
        Log.Tell(callback);
        PopupController.Instance.TriggerPopUpViewStateEvent(name, false, hash);
        // Last: a callback may open another message, which needs an instance of its own.
        if (!IsActive) Release();
    }

    /// <summary>Gives a hidden popup back to its pool, for its next use.</summary>
    internal void Release()
    {
        if (IsDestroyed || PopupPool.instance is not { } pool) return;
        if (!IsGeneric)
        {
            pool.PushBackToPool(Object);
            return;
        }
        // The name belongs to the last message.
        popupNameNew = "";
        pool.PushBackToPoolForGenericPopup(Object);
    }

    private void Count(long count, string what)
    {
        var data = PopUpTrackingData;
        TW.StatsController.CountV2("popup", (int)count, string.IsNullOrEmpty(data?.kingdom) ? popupName : data.kingdom, what, data?.class_ ?? "",
            data?.family ?? "", data?.genus ?? "");
    }

    private void onShow()
    {
        if (GetComponent<PopupBase>() is { } shown) shown.IsClosed = false;
        if (!Object.IsActive) Object.SetActive(true);
        thisCanvas ??= GetComponent<Canvas>();
        thisCanvasGroup ??= GetComponent<CanvasGroup>();
        SetCanvasSorting();
        if (thisCanvasGroup != null) (thisCanvasGroup.Opacity, thisCanvasGroup.BlocksPointer) = (1, true);
        IsActive = true;
        showings_++;
        if (OverLay != null) OverLay.CountsFrom = Clock.RealTime + SeenAfter;
        if (!ClickThrough)
        {
            TakeKeyboard();
            Stage.Pointers.LetGo();
        }
        if (CloseButton != null && closeButtonBehaviour == CloseButtonBehaviourType.AppearAfterDelay)
        {
            // It is still there from the last time.
            CloseButton.Object.SetActive(false);
            Schedule(nameof(CloseButton), () => ShowCloseButton(false), CloseButtonDelay);
        }
        if (AnimateOnLaunch && !stopEntryAnimation) ShowAnimation();
    }

    /// <summary>Takes the keyboard from a field in a popup below: what is typed now isn't meant for it.</summary>
    private void TakeKeyboard()
    {
        if (Stage.Pointers.Focus is TextField field && field.Object.GetComponentInParent<PopupComponent>() is { } below && below != this)
            Stage.Pointers.Focus = null;
    }

    private void onHide()
    {
        Stage.Pointers.Leave(Object);
        Cancel(nameof(CloseButton));
        // Next time it may not have to wait.
        if (closeButtonBehaviour == CloseButtonBehaviourType.AppearAfterDelay) CloseButton?.Object.SetActive(true);
        if (GetComponent<PopupBase>() is { } hidden) hidden.IsClosed = true;
        IsActive = false;
        Id = 0;
        if (DestroyOnHide || PopupController.Instance.ShouldForceDestroyOnHide(this))
        {
            PopupController.Instance.HandlePopupDestroy(Object);
            Object.Destroy();
            Object.SetActive(false);
            return;
        }
        HideOnInstantiate();
    }

    public void ShowAnimation()
    {
        if (Content == null)
        {
            TW.StatsController.CountV2("debug", 0, "tweens", "popup_component", "open_with_zoom_in_animation", "content", "null");
            return;
        }
        Tweens.Kill(Content.Frame);
        // Leaving a game stops all motion; what has just opened must not stay small or outside.
        if (Animation == AnimationType.ZoomInbounces) { OpenWithZoomInAnimation(); return; }
        var size = Stage.ScreenSize;
        Content.Frame.LocalPosition = initialPosition_ + Animation switch
        {
            AnimationType.SlideInFromLeft => new(-size.X, 0),
            AnimationType.SlideInFromRight => new(size.X, 0),
            AnimationType.SlideInFromTop => new(0, size.Y),
            _ => new(0, -size.Y),
        };
        Content.Frame.MoveLocal(initialPosition_, zoomAnimationDuration).Ease(Ease.OutCubic).CompleteWhenStopped();
    }

    public void OpenWithZoomInAnimation()
    {
        // Large ones would come too near to the edges as they swing.
        Content!.Frame.Scale = new(Content.Frame.Width > Large ? Math.Max(LargeStartScale, zoomAnimationStartScale) : zoomAnimationStartScale);
        Content.Frame.Scale(1, zoomAnimationDuration).Ease(zoomAnimationEaseType).CompleteWhenStopped();
    }
}
