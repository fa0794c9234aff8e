using SkiaSharp;
using Vantor.ExposedInterface;

namespace Duzu;

/// <summary>
/// Every screen besides the lobby and the board is a popup. Features name one by its hash, fill it and have it shown here.
/// </summary>
public partial class PopupController : AbstractController<PopupController>, IPopupController
{
    protected override bool BelongsToDevice => true;

    private SceneObject? currentParent_;
    private SceneObject? inputBlocker_;
    private (string Name, long Milliseconds)? created_;
    /// <summary>The number of popups that are asked for and will be made in the next frame.</summary>
    private int loading_;

    protected override void OnStarted() => TW.StatsController.CountV2("popup", 1, "power_debug", "popup_start");

    /// <summary>Whether there is a view for the popup: nothing may lead to one that has only a name.</summary>
    public static bool IsBuilt(int popupNameHash) => POPUPS.PathOf(popupNameHash) is { } path && Views.Exists(path);

    public void SetPopupParent(SceneObject? parent) => currentParent_ = parent;

    public SceneObject? GetCanvasParent(CanvasType canvasType) => canvasType switch
    {
        CanvasType.HeigthCanvas => PopupPool.instance?.GetHeightCanvas(),
        CanvasType.BlockingCanvas => PopupPool.instance?.GetBlockingCanvas(),
        CanvasType.GenericCanvas => PopupPool.instance?.GetGenericPopupCanvas(),
        _ => currentParent_,
    } ?? currentParent_;

    /// <summary>A hidden instance of a popup; a new one when there is none yet, or when it must not be one in use.</summary>
    public SceneObject? CreateAndGetPopup(int popupNameHash, bool ensureUnused = false)
    {
        if (PopupPool.instance is not { } pool) return null;
        if (ensureUnused) return GetPopupFromPool(popupNameHash);
        var started = Utils.MillisecondsNow();
        SceneObject? popup;
        if (pool.TryGetPopup(popupNameHash, out var kept))
        {
            if (kept!.GetComponent<PopupBase>() is { } content) content.callOnEnable = true;
            popup = kept;
        }
        else if (pool.TryGetDynamicPopup(popupNameHash, out var recent)) popup = recent;
        else popup = POPUPS.PathOf(popupNameHash) is { } path ? InstantiateAndRegisterPopup(path, popupNameHash) : null;
        if (popup == null) return null;
        Want(popup);
        // Counting takes time, too: it waits until the frame is over.
        if (created_ == null) this.WaitForFrameToEnd(ReportCreation);
        created_ = (popup.Name, Utils.MillisecondsNow() - started);
        return popup;
    }

    private void ReportCreation()
    {
        var (name, milliseconds) = created_!.Value;
        created_ = null;
        TW.StatsController.CountV2("debug", (int)milliseconds, "popupCreate", name);
        TWLogger.Log($"PopupController::GetPopup create end{name} {milliseconds}");
    }

    /// <summary>Gets an instance in a later frame: the callback runs once, with the popup or with null.</summary>
    public void CreateAndGetPopupAsync(int popupNameHash, Action<SceneObject?> onLoaded, bool ensureUnused = false)
    {
        if (PopupPool.instance is { } pool && !ensureUnused && !pool.TryGetPopup(popupNameHash, out _) && !pool.TryGetDynamicPopup(popupNameHash, out _))
        {
            loading_++;
            this.RunAfterFrame(() =>
            {
                loading_--;
                onLoaded(CreateAndGetPopup(popupNameHash));
            });
        }
        else onLoaded(CreateAndGetPopup(popupNameHash, ensureUnused));
    }

    /// <summary>A popup that has been made already; null when there is none, or when only an open one will do and it's closed.</summary>
    public SceneObject? GetPopup(int nameHash, bool onlyIfActive)
    {
        if (PopupPool.instance is not { } pool || !pool.TryGetPopup(nameHash, out var popup) && !pool.TryGetDynamicPopup(nameHash, out popup)) return null;
        return !onlyIfActive || popupStack_.Contains(popup!) ? popup : null;
    }

    public SceneObject? GetGenericPopup() => Want(PopupPool.instance?.TryGetGenericPopup());

    public SceneObject? GetPopupFromPool(int popupHash) =>
        Want(POPUPS.PathOf(popupHash) is { } path ? PopupPool.instance?.GetFromPool(popupHash, path, currentParent_) : null);

    private static SceneObject? Want(SceneObject? popup)
    {
        if (popup?.GetComponent<PopupBase>() is { } content) content.IsClosed = false;
        return popup;
    }

    private SceneObject? InstantiateAndRegisterPopup(string path, int popupNameHash)
    {
        if (Instantiate(path, null) is not { } popup) return null;
        if (popup.GetComponent<PopupComponent>() is { AddToStaticPool: true }) PopupPool.instance!.AddStaticPopup(popupNameHash, popup);
        else PopupPool.instance!.AddDynamicPopup(popupNameHash, popup);
        return popup;
    }

    /// <summary>Makes a hidden instance of a template, in the layer that the template or the caller names.</summary>
    internal static SceneObject? Instantiate(string path, SceneObject? parent)
    {
        if (!Resources.Exists(path, ".xml")) return null;
        try
        {
            var popup = Views.Load(path);
            popup.Name = path[(path.LastIndexOf('/') + 1)..];
            var component = popup.GetComponent<PopupComponent>() ?? throw new InvalidDataException($"The popup '{path}' has no popup component");
            if (!component.AwakeOnInstantiate) popup.SetActive(false);
            popup.SetParent(parent ?? Instance.GetCanvasParent(component.CanvasParent), false);
            if (component.AwakeOnInstantiate) component.HideOnInstantiate();
            else if (popup.GetComponent<PopupBase>() is { } content) content.callOnEnable = true;
            return popup;
        }
        catch (Exception exception)
        {
            TWLogger.LogException(exception);
            return null;
        }
    }

    public bool ShouldForceDestroyOnHide(PopupComponent? popup) => popup is { IsGeneric: false }
        && ExperimentController.Variant(ExperimentNames.DUZU_POPUP_FORCE_DESTROY_ON_HIDE) > 1;

    public void HandlePopupDestroy(SceneObject popup)
    {
        if (PopupPool.instance is not { } pool || pool.RemoveFromDynamicCache(popup) || !pool.DeleteStaticPopup(popup)) return;
        TWLogger.Log($"Deleted {popup.Name}.\n{Environment.StackTrace}");
        if (ExperimentController.Variant(ExperimentNames.DUZU_POPUP_FORCE_DESTROY_ON_HIDE) <= 1)
            TWLogger.LogException($"WARNING::POPUPCONTROLLER:Trying to Delete Static Popup? Please Confirm with DEV, popup name: {popup.Name}");
    }

    public void HandleAllPopupDestroy() => PopupPool.instance?.ClearDynamicCache();

    /// <summary>Catches every touch until the blocker is hidden, a scene goes, or the time is over.</summary>
    public void ShowInputBlocker(string blockerName, CanvasType canvasType, float autoHideSeconds)
    {
        if (inputBlocker_.Exists()) return;
        var parent = GetCanvasParent(canvasType);
        TWLogger.Log($"PopupController::ShowInputBlocker {blockerName} canvas={parent?.Name ?? "null"}");
        TW.StatsController.CountV2("debug", 1, "popup", "input_blocker", parent == null ? "no_canvas" : "show", blockerName, "");
        if (parent == null) return;
        var blocker = new SceneObject(blockerName, parent);
        blocker.Frame.Stretch(-5000, -5000, -5000, -5000);
        blocker.AddComponent<Shape>().Color = SKColors.Transparent;
        var canvas = blocker.AddComponent<Canvas>();
        (canvas.OverridesOrder, canvas.Layer) = (true, CanvasLayer.TopMost);
        inputBlocker_ = blocker;
        Follow(Stage.Scenes.SceneUnloaded, OnSceneUnloadedWhileBlocking);
        if (autoHideSeconds > 0) Schedule(() => { if (inputBlocker_ == blocker) HideInputBlocker(); }, autoHideSeconds);
    }

    private void OnSceneUnloadedWhileBlocking(Scene _) => HideInputBlocker();

    public void HideInputBlocker()
    {
        if (inputBlocker_ == null) return;
        TWLogger.Log("PopupController::HideInputBlocker " + inputBlocker_.Name);
        TW.StatsController.CountV2("debug", 1, "popup", "input_blocker", "hide", inputBlocker_.Name, "");
        inputBlocker_.Destroy();
        inputBlocker_ = null;
    }
}
