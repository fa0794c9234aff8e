namespace Duzu;

public delegate void OnPopUpViewStateChangedDelegate(string popUpName, bool popUpViewStatus, int hashId);

// What is open, one above the other.
public partial class PopupController
{
    private const int MostHiddenAtOnce = 10;

    private readonly List<SceneObject> popupStack_ = new(16);
    private Canvas? HUDCanvas_;
    private PopupComponent? PopupForHUD_;
    private int PreviousSortOrder_;

    public NewsOf<OnPopUpViewStateChangedDelegate> OnPopUpViewStateChangedEvent { get; } = new();
    /// <summary>Told before all others when a popup opens or closes: for the lobby.</summary>
    public NewsOf<OnPopUpViewStateChangedDelegate> OnPopUpViewStateChangedEventForLobby { get; } = new();

    /// <summary>The number of open popups for whose end others wait.</summary>
    public int StackCount => popupStack_.Count(p => p.Exists() && p.GetComponent<PopupBase>() is not { LetsOthersCome: true });
    /// <summary>Whether no other popup lies above this one. Banners don't count.</summary>
    public bool IsOnTop(SceneObject popup) => Foremost == popup;
    /// <summary>The popup that the player has to do with: the uppermost that doesn't go by itself.</summary>
    public SceneObject? Foremost => popupStack_.FindLast(p => p.Exists() && p.GetComponent<PopupBase>() is not { GoesByItself: true });
    /// <summary>
    /// The frame in which the popup or scene was opened where the player is pressing something now. A message that asks whether they are sure doesn't
    /// count.
    /// </summary>
    public long PlaceOpenedAt =>
        popupStack_.FindLast(p => p.Exists() && p.GetComponent<PopupBase>() is not (PopUp or { GoesByItself: true }))?.GetComponent<PopupComponent>()!.OpenedAt
            ?? SceneController.Instance.OpenedAt;
    public bool NoPopupToBeShown() => showQueue.Count == 0 && StackCount == 0 && loading_ == 0;

    /// <summary>The highest drawing order that a scene gives its own parts, such as tips on the board.</summary>
    private const int HighestOfScene = 1;
    /// <summary>The order of the next popup: above everything that shows.</summary>
    private int activePopupId_ =>
        1 + popupStack_.Where(p => p.Exists()).Select(p => p.GetComponent<PopupComponent>()!.Id)
            .Append(HUDCanvas_.Exists() ? Math.Max(HUDCanvas_!.Order, HighestOfScene) : HighestOfScene).Max();

    public bool ShowPopup(SceneObject? popup, bool backmostPopup = false, TrackingData? statOverride = null, Action? upDateAction = null,
        bool stopEntryAnimation = false)
    {
        if (!popup.Exists() || popup.GetComponent<PopupComponent>() is not { } component) return false;
        if (component.IsActive)
        {
            // Whoever waits for its end goes on waiting.
            if (upDateAction != null) component.SetHideCallBack(upDateAction);
            return false;
        }
        var hasWaited = showQueue.Contains(component);
        component.SetHideCallBack(upDateAction ?? (hasWaited ? component.HideCallBack : null));
        var (hash, tellShown) = (component.PopUpHashId, component.QueueShowCallback);
        showQueue.Remove(component);
        component.setTrackingData(statOverride);
        component.stopEntryAnimation = stopEntryAnimation;
        (component.ShowStartMs, component.OpenedAt) = (Utils.MillisecondsNow(), Clock.Frame);
        component.Id = activePopupId_;
        popupStack_.Add(popup);
        DimOnce();
        // Last: it may open another above itself, or find that it has nothing to show.
        component.ShowInternal();
        TWLogger.Log("PopupController::ShowPopup end " + component.PopupName);
        if (!hasWaited) return true;
        // It has had its turn, also when the player has opened it.
        tellShown?.Invoke(true);
        _lobbyAutoShowScheduler.OnPopUpShowed(hash);
        return true;
    }

    /// <summary>Brings an open popup before the others: the player has asked for it.</summary>
    public void ComeToFront(SceneObject? popup)
    {
        if (!IsPopupActive(popup) || IsOnTop(popup!)) return;
        popupStack_.Remove(popup!);
        popupStack_.Add(popup!);
        var component = popup!.GetComponent<PopupComponent>()!;
        component.Id = activePopupId_;
        component.SetCanvasSorting();
        DimOnce();
    }

    public bool ShowPopup(int popupHash) => ShowPopup(CreateAndGetPopup(popupHash));

    /// <summary>Shows the popup, and lifts a canvas above it, such as the one with the player's coins and cash.</summary>
    public bool ShowPopup(SceneObject? popup, Canvas hudCanvas)
    {
        if (!ShowPopup(popup)) return false;
        ResetHudCanvas();
        return ShowCanvasOnTop(hudCanvas);
    }

    public bool ShowCanvasOnTop(Canvas hudCanvas)
    {
        if (HUDCanvas_.Exists()) return false;
        (HUDCanvas_, PreviousSortOrder_, hudCanvas.Order) = (hudCanvas, hudCanvas.Order, activePopupId_);
        PopupForHUD_ = popupStack_.LastOrDefault()?.GetComponent<PopupComponent>();
        PopupForHUD_?.AddHideDelegate(ResetHudCanvas);
        return true;
    }

    public void ResetHudCanvas()
    {
        if (HUDCanvas_ == null) return;
        if (HUDCanvas_.Exists()) HUDCanvas_.Order = PreviousSortOrder_;
        HUDCanvas_ = null;
        PopupForHUD_?.RemoveHideDelegate(ResetHudCanvas);
        PopupForHUD_ = null;
    }

    public bool HidePopup(SceneObject? popup)
    {
        if (popup.Exists() && popup.GetComponent<PopupComponent>() is { IsActive: true } component) return HidePopup(component);
        if (popup != null) popupStack_.Remove(popup);
        return false;
    }

    public bool HidePopup(int nameHash) => HidePopup(GetPopup(nameHash, true));

    public bool HidePopup(PopupComponent? popup)
    {
        // A second hide would hand the instance out twice.
        if (!popup.Exists() || !popup.IsActive) return false;
        TWLogger.Log("PopupController::HidePopup start " + popup.PopupName);
        popupStack_.Remove(popup.Object);
        DimOnce();
        popup.HideInternal();
        TWLogger.Log("PopupController::HidePopup end" + popup.PopupName);
        return true;
    }

    /// <summary>
    /// Shows one shade behind the foremost popup, however many are open, and one behind each popup with a purse of its own: the lobby's purse would show
    /// through it.
    /// </summary>
    private void DimOnce()
    {
        var dimming = popupStack_.Where(p => p.Exists() && Dims(p)).ToArray();
        foreach (var popup in dimming)
            if (popup.GetComponent<PopupComponent>()!.OverLay!.GetComponent<Shape>() is { } shade)
                shade.Enabled = popup == dimming[^1] || popup.GetComponentInChildren<IOverShade>() != null;
    }

    /// <summary>
    /// Whether a popup wants a shade behind it now. One that can also be a banner, or fill the screen, has the shade in a part that it hides meanwhile.
    /// </summary>
    private static bool Dims(SceneObject popup) =>
        popup.GetComponent<PopupComponent>()!.OverLay is { } shade && shade.Exists() && (shade.Object.Parent == popup || shade.Object.Parent!.ActiveSelf);

    public void HideAllActivePopups()
    {
        TWLogger.Log($"PopupController::HideAllActivePopups {popupStack_.Count}");
        var hidden = 0;
        foreach (var popup in Enumerable.Reverse(popupStack_).ToArray())
        {
            if (!popup.Exists() || popup.GetComponent<PopupComponent>() is { StaysOpen: true }) continue;
            HidePopup(popup);
            if (++hidden == MostHiddenAtOnce) break;
        }
        TWLogger.Log("PopupController::HideAllActivePopups End");
    }

    /// <summary>
    /// Closes the foremost popup for the back key. Scenes hear that key first; this is for when there is none, as when newcomers choose their first game.
    /// </summary>
    private bool OnBackPressed()
    {
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_2, SOUNDPOOL.COMMON);
        return TryClosingActivePopup();
    }

    /// <summary>Closes the foremost popup for the back key; false when none is open.</summary>
    public bool TryClosingActivePopup()
    {
        if (Foremost is not { } top) return false;
        if (top.GetComponent<PopupBase>()?.OnBack() == true || top.GetComponent<PopupComponent>()?.CanHandleBack() == true) return true;
        HidePopup(top);
        return true;
    }

    public bool IsActive(int nameHash) => GetPopup(nameHash, true)?.GetComponent<PopupComponent>()?.IsActive == true;
    public bool IsPopupActive(SceneObject? popup) => popup?.GetComponent<PopupComponent>()?.IsActive == true;
    public bool IsAnyPopupActive() => popupStack_.Exists(p => p.Exists() && p.GetComponent<PopupComponent>() is { IsActive: true, ClickThrough: false });

    internal void TellLobby(string name, bool shown, int hash) => OnPopUpViewStateChangedEventForLobby.Tell(heard => heard(name, shown, hash));

    public void TriggerPopUpViewStateEvent(string inName, bool inViewState, int hashId)
    {
        OnPopUpViewStateChangedEvent.Tell(heard => heard(inName, inViewState, hashId));
        if (!inViewState && hashId == lastPopUpShowedFromQ && lastPopUpShowedFromQ != -1) StartQueue(false);
    }

    public void ShowToast(string message, float autoHideSeconds = 0, Dictionary<string, string>? args = null) =>
        CreateAndGetPopupAsync(POPUPS.TOAST, popup =>
        {
            popup?.GetComponent<Toast>()?.SetMessage(message, args, autoHideSeconds);
            // Others may have opened above it since the last message.
            if (!ShowPopup(popup)) ComeToFront(popup);
        });
}
