namespace Duzu;

/// <summary>
/// The bar at the bottom: a place for each part of the game that is more than a moment. A place shows once there is
/// something behind it, and the bar once there is a choice.
/// </summary>
public sealed class LobbyFooter : Component
{
    /// <summary>How much is new behind a place, by its popup's hash; below 0 for a dot without a number. Features answer it.</summary>
    public static Dictionary<int, Func<int>> News { get; } = [];

    [Bound] private LobbyFooterButton Home = null!;
    [Bound] private LobbyFooterButton Inventory = null!;
    [Bound] private LobbyFooterButton Friends = null!;
    [Bound] private LobbyFooterButton Store = null!;
    [Bound] private LobbyFooterButton MiniGame = null!;

    private LobbyFooterButton[] Places => [Store, Friends, Inventory, MiniGame];

    protected override void OnCreated()
    {
        foreach (var place in Places) place.Object.SetActive(place.IsBuilt);
        Object.SetActive(Places.Any(place => place.IsBuilt));
        Home.OnPressed(OnHomePressed);
        Store.OnPressed(() => ShowNewStorePopup(""));
        Friends.OnPressed(() => Open(Friends, "lobby_friends"));
        Inventory.OnPressed(() => Open(Inventory, "inventory_popup"));
        MiniGame.OnPressed(() => Open(MiniGame, "lobby_mini_games"));
    }

    protected override void OnStarted()
    {
        PopupController.Instance.OnPopUpViewStateChangedEvent += OnPopupChanged;
        OnClickHome();
        CheckAndShowNotifi();
    }

    protected override void OnDestroyed()
    {
        if (PopupController.NullableInstance is { } popups) popups.OnPopUpViewStateChangedEvent -= OnPopupChanged;
    }

    // Whoever closes a place's popup, by whichever way, leaves the player at home.
    private void OnPopupChanged(string name, bool shown, int hash)
    {
        if (!shown && Array.Exists(Places, place => place.PopupHash == hash && place.IsOn)) OnFooterPopupClosed();
    }

    public void OnClickHome()
    {
        ResetButtons();
        Home.OnSelected();
    }

    private void OnHomePressed()
    {
        PlayClick();
        TW.StatsController.CountV2("button", 1, "home", "lobby");
        OnClickHome();
    }

    public void OnFooterPopupClosed()
    {
        OnClickHome();
        CheckAndShowNotifi();
    }

    private void ResetButtons()
    {
        Home.Deselected();
        foreach (var place in Places)
        {
            place.Deselected();
            PopupController.Instance.HidePopup(place.PopupHash);
        }
    }

    private static void PlayClick() => SoundManager.Instance.PlaySound(SOUNDS.CLICK_1, SOUNDPOOL.COMMON);

    /// <param name="source">What led there; empty for the place itself.</param>
    public void ShowNewStorePopup(string source)
    {
        PlayClick();
        if (Utils.CheckAndShowOfflinePopup() || IsStillConnecting()) OnClickHome();
        else
        {
            TW.StatsController.CountV2("button", 1, "store", "items");
            Show(Store, source);
        }
    }

    /// <summary>Nothing can be bought before the server knows who buys.</summary>
    private static bool IsStillConnecting()
    {
        if (!SessionController.Instance.ShowNotParseOfflineUserDoc()) return false;
        ActionShowGenericPopup.Create("OFFLINE_TOKEN", "LIVE_SERVER_CONNECTING_MESSAGE", primaryButtonText: "PRIVACY_OKAY", showClose: true).RunAction();
        return true;
    }

    private void Open(LobbyFooterButton place, string counted)
    {
        PlayClick();
        TW.StatsController.CountV2("button", 1, counted);
        if (Utils.CheckAndShowOfflinePopup()) OnClickHome();
        else Show(place);
    }

    private void Show(LobbyFooterButton place, string source = "")
    {
        ResetButtons();
        place.OnSelected();
        ActionShowPopup.Create(place.PopupHash, source: source).RunAction();
    }

    /// <summary>Marks the places where something waits for the player.</summary>
    public void CheckAndShowNotifi()
    {
        foreach (var place in Places)
        {
            var news = News.GetValueOrDefault(place.PopupHash)?.Invoke() ?? 0;
            if (news == 0 || place.IsOn) place.DeActiveRedDot();
            else place.ActiveRedDot(news);
        }
    }
}
