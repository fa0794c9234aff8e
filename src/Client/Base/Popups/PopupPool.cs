namespace Duzu;

/// <summary>
/// Holds the layers that popups live in and keeps instances for their next use: some for good, a few of the others,
/// and the free ones of those that can be open several times.
/// </summary>
public partial class PopupPool : Component
{
    private const int SmallRing = 4, LargeRing = 8;
    private const string GenericPopupPath = "Popups/Common/GenericPopUp";

    /// <summary>Main, height, blocking and generic layer.</summary>
    public List<SceneObject> popupParents_ = [];
    /// <summary>The layer above the popups, for what flies to the purse.</summary>
    public SceneObject? HUDLayer;

    private readonly Dictionary<int, SceneObject> static_ = [];
    private readonly List<(int Hash, SceneObject Popup)> ring_ = [];
    private readonly List<SceneObject> generic_popups_ = [];
    private readonly Dictionary<SceneObject, int> PopUpsToHashId = [];
    private readonly Dictionary<int, List<SceneObject>> HashWisePool = [];

    public static PopupPool? instance { get; private set; }

    private static int RingSize => DeviceInfoController.Instance.isHighEndDevice() ? LargeRing : SmallRing;

    protected override void OnCreated()
    {
        if (instance.Exists()) Object.Destroy();
        else instance = this;
    }

    protected override void OnStarted() => PopupController.Instance.SetPopupParent(GetLayer(0));

    protected override void OnDestroyed()
    {
        if (instance == this) instance = null;
    }

    private SceneObject? GetLayer(int index) => index < popupParents_.Count ? popupParents_[index] : null;
    public SceneObject? GetHeightCanvas() => GetLayer(1);
    public SceneObject? GetBlockingCanvas() => GetLayer(2);
    public SceneObject? GetGenericPopupCanvas() => GetLayer(3);

    public bool TryGetPopup(int hash, out SceneObject? popup) => static_.TryGetValue(hash, out popup) && popup.Exists();

    public bool AddStaticPopup(int hash, SceneObject? popup)
    {
        if (popup == null) return false;
        static_[hash] = popup;
        return true;
    }

    public bool DeleteStaticPopup(SceneObject popup) => static_.FirstOrDefault(p => p.Value == popup) is { Value: not null } entry && static_.Remove(entry.Key);

    public bool TryGetDynamicPopup(int hash, out SceneObject? popup)
    {
        popup = ring_.Find(p => p.Hash == hash && p.Popup.Exists()).Popup;
        return popup != null;
    }

    /// <summary>Keeps a popup for its next use. When there are too many, the oldest one goes that is neither open nor waiting to be.</summary>
    public void AddDynamicPopup(int hash, SceneObject popup)
    {
        ring_.RemoveAll(p => !p.Popup.Exists());
        if (ring_.Count >= RingSize && ring_.FindIndex(IsFree) is var free and >= 0)
        {
            Discard(ring_[free].Popup, 0);
            ring_.RemoveAt(free);
        }
        ring_.Add((hash, popup));
    }

    private static bool IsFree((int Hash, SceneObject Popup) entry) =>
        entry.Popup.GetComponent<PopupComponent>() is not { } popup || (!popup.IsActive && !PopupController.Instance.IsQueuedForShow(popup.PopUpHashId));

    public bool RemoveFromDynamicCache(SceneObject popup) => ring_.RemoveAll(p => p.Popup == popup) > 0;

    public void ClearDynamicCache()
    {
        var old = ring_.ToArray();
        for (var i = 0; i < old.Length; i++)
        {
            var popup = old[i].Popup;
            if (!popup.Exists()) continue;
            PopupController.Instance.HidePopup(popup);
            // One a second: a scene is being loaded.
            Discard(popup, i);
        }
        ring_.Clear();
    }

    /// <summary>Destroys a popup after some seconds. Whoever still holds it may show it meanwhile, once.</summary>
    private void Discard(SceneObject popup, float seconds)
    {
        var component = popup.GetComponent<PopupComponent>()!;
        component.DestroyOnHide = true;
        Schedule(() => { if (!component.IsActive) popup.Destroy(); }, seconds);
    }

    public SceneObject? GetFromPool(int hash, string path, SceneObject? parent)
    {
        var free = HashWisePool.TryGetValue(hash, out var list) ? list : HashWisePool[hash] = [];
        free.RemoveAll(p => !p.Exists());
        SceneObject? popup;
        if (free.Count > 0)
        {
            popup = free[^1];
            free.RemoveAt(free.Count - 1);
        }
        else popup = PopupController.Instantiate(path, parent);
        if (popup != null) PopUpsToHashId[popup] = hash;
        return popup;
    }

    public void PushBackToPool(SceneObject popup)
    {
        if (PopUpsToHashId.TryGetValue(popup, out var hash) && !HashWisePool[hash].Contains(popup)) HashWisePool[hash].Add(popup);
    }

    public SceneObject? TryGetGenericPopup()
    {
        TWLogger.Log("PopupPool TryGetGenericPopup " + generic_popups_.Count);
        generic_popups_.RemoveAll(p => !p.Exists());
        if (generic_popups_.Count > 0)
        {
            var last = generic_popups_[^1];
            generic_popups_.RemoveAt(generic_popups_.Count - 1);
            return last;
        }
        var popup = PopupController.Instantiate(GenericPopupPath, GetGenericPopupCanvas());
        if (popup?.GetComponent<PopupComponent>() is { } component) component.IsGeneric = true;
        return popup;
    }

    public void PushBackToPoolForGenericPopup(SceneObject popup)
    {
        if (!generic_popups_.Contains(popup)) generic_popups_.Add(popup);
    }
}
