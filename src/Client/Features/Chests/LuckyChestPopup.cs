namespace Duzu;

/// <summary>A chest with a lock for every key. Whose keys they are is seen, and they can be answered.</summary>
public sealed class LuckyChestPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const float KeyFlyDuration = .4f, Pause = .16f, LastPause = .4f;

    [Bound] private Frame Chest = null!;
    [Bound] private Picture[] Lock = null!;
    [Bound] private LuckyViralKeyUI[] Key = null!;
    [Bound] private Label Explanation = null!, Limit = null!;
    [Bound] private Button OpenButton = null!;

    private static ViralController Keys => ViralController.Instance;

    public void OnPopupEnable()
    {
        Keys.KeysChanged += Refresh;
        foreach (var lockOnIt in Lock) lockOnIt.Art = "Art/lock";
        Refresh();
    }

    public void OnPopupDisable()
    {
        if (ViralController.NullableInstance is { } keys) keys.KeysChanged -= Refresh;
    }

    private void Refresh()
    {
        var chest = Keys.Chest;
        for (var i = 0; i < Key.Length; i++) Key[i].Init(i < chest.keys.Length ? chest.keys[i] : null);
        var missing = chest.needed - chest.keys.Length;
        Explanation.UpdateTokenAndRefresh(missing > 0 ? "LUCKY_KEYS_MISSING" : chest.keys.Length > chest.needed ? "KEYS_LEFT" : "LUCKY_KEYS_COMPLETE",
            new Dictionary<string, string> { ["NUM"] = $"{(missing > 0 ? missing : chest.keys.Length)}" });
        Limit.UpdateTokenAndRefresh(chest.opensLeft > 0 ? "LUCKY_DAILY_LIMIT_CHEST_PROG" : "LUCKY_DAILY_LIMIT_CHEST_DONE", new Dictionary<string, string> { ["NUM"] = $"{chest.opensLeft}" });
        OpenButton.Interactable = Keys.CanOpen;
    }

    private async Task OnOpen()
    {
        TW.StatsController.CountV2("button", 1, "lucky_chest", "open");
        // What is on the screen stays until the keys have flown.
        Keys.KeysChanged -= Refresh;
        if (await Claim.Take<LuckyChest>(OpenButton, "/viral/claim", from: Chest, opening: UseKeys) is { } left) Keys.Take(left);
        else Keys.KeysChanged += Refresh;
    }

    private async Task UseKeys()
    {
        for (var i = 0; i < Lock.Length; i++)
        {
            var key = Key[i].TakeKey(Object);
            SoundManager.Instance.PlaySound(SOUNDS.DUZU_CARD_FROM_CHEST, SOUNDPOOL.COMMON);
            _ = key.Frame.Scale(.6f, KeyFlyDuration);
            await key.Frame.MoveLocal(Frame.ToLocal(Lock[i].Frame.Position), KeyFlyDuration).Ease(Ease.InOutQuad);
            key.Destroy();
            Lock[i].Art = "Art/lock-open";
            Utils.PunchScale(Lock[i].Object, .4f, .3f);
            SoundManager.Instance.PlaySound(SOUNDS.DUZU_CHEST_SHAKE_COMMON, SOUNDPOOL.COMMON);
            await Tween.Call(Pause, static () => { }).Target(this);
        }
        Utils.PunchScale(Chest.Object, .15f, .4f);
        await Tween.Call(LastPause, static () => { }).Target(this);
    }

    private void ShowLuckyChestHelpPopup()
    {
        SoundManager.Instance.PlayClickSound();
        ActionShowPopup.Create(POPUPS.LUCKY_CHEST_HELP).RunAction();
    }

    private void OnSendKeysPressed()
    {
        SoundManager.Instance.PlayClickSound();
        ActionShowPopup.Create(POPUPS.LUCKY_CHEST_FRIEND).RunAction();
    }
}

/// <summary>A place for a key, and who has sent it.</summary>
public sealed class LuckyViralKeyUI : Component
{
    [Bound] private Portrait Sender = null!;
    [Bound] private Picture House = null!, KeyPicture = null!;
    [Bound] private SceneObject Full = null!, Empty = null!;
    [Bound] private Label SenderName = null!;

    public void Init(LuckyKey? key)
    {
        Full.SetActive(key != null);
        Empty.SetActive(key == null);
        KeyPicture.Object.SetActive(true);
        if (key == null) return;
        var isFriends = key.pid.Length > 0;
        Sender.Object.SetActive(isFriends);
        House.Object.SetActive(!isFriends);
        if (isFriends) Sender.Show(key.pid, key.avatar);
        if (isFriends) SenderName.UpdateTextAndRefresh(Label.Quote(Utils.TruncateString(key.name, 12)));
        else SenderName.UpdateTokenAndRefresh("LUCKY_FROM_HOUSE");
    }

    /// <summary>A copy that can fly; it belongs to the caller.</summary>
    public SceneObject TakeKey(SceneObject layer)
    {
        var key = KeyPicture.Object.Copy(layer);
        (key.Frame.AnchorMin, key.Frame.AnchorMax) = (new(.5f), new(.5f));
        key.Frame.Position = KeyPicture.Frame.Position;
        KeyPicture.Object.SetActive(false);
        return key;
    }
}
