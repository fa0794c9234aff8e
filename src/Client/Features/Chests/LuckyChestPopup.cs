/*
 * Runs the lucky chest from a key in the inbox to the reward flying away. The popup draws its
 * locks and keys from ViralController when it opens, after a reward is collected and when the keys
 * change. A pressed key is handed to ViralController, and a copy of it flies to its lock; there a
 * queued ActionUseKey opens the lock, and the last lock starts ProcessViral.
 * ActionOnLuckyChestClaim then hands the winnings to the popup, while ActionResetLuckyChestUI puts
 * the keys back. UsedKeys, lockOpenInitiated_, rewardAnimating_ and reward_ decide between these
 * steps what may be redrawn, closed or collected.
 */
using System.Numerics;

namespace Duzu;

/// <summary>Shows a chest with three locks. Each key opens one, and the last one the chest.</summary>
public sealed class LuckyChestPopup : PopupBase, IPopupEnable, IPopupDisable
{
    /// <summary>
    /// Also the mark by which OpenLock tells that a lock is open already, so the two uses must stay
    /// the same text.
    /// </summary>
    private const string OpenLockArt = "Art/lock-open";
    /// <summary>
    /// KeyFlyDuration times the key's flight, its shrinking and the shaking of the lock, so that
    /// they end together.
    /// </summary>
    private const float KeyFlyDuration = .5f, FillBarDuration = .5f, RewardFlyDuration = .5f, UntilOpened = 1;

    [Bound] private Frame Chest = null!;
    [Bound] private Picture ChestPicture = null!;
    /// <summary>
    /// Lock and Key run in parallel: the key at index i opens the lock at index i, and both go by
    /// the number i + 1. Lock needs at least as many entries as Key.
    /// </summary>
    [Bound] private Picture[] Lock = null!;
    [Bound] private LuckyViralKeyUI[] Key = null!;
    [Bound] private ProgressBar FillBar = null!;
    [Bound] private Label FillText = null!, KeysLeft = null!, DailyLimit = null!, MaxCoins = null!, MaxCash = null!, CoinsText = null!, CashText = null!;
    [Bound] private SceneObject InfoPanel = null!, CoinsInside = null!, RewardLayer = null!, CoinReward = null!, CashReward = null!, SendButton = null!;
    [Bound] private Button CollectButton = null!;
    /// <summary>The number of open locks and, as <see cref="lockOpenInitiated_"/>, the same with those whose keys are still on their way.</summary>
    private int UsedKeys, lockOpenInitiated_;
    /// <summary>
    /// Taken from the inbox at each redraw and lowered as soon as a key is pressed, so it counts
    /// keys without a place in the popup, too.
    /// </summary>
    private int luckyCardCount_;
    /// <summary>Whether the chest is opening, or shows what was in it.</summary>
    private bool rewardAnimating_;
    /// <summary>
    /// Set from the claim until the player collects or the popup closes. Whoever clears it also
    /// disposes of the arrival, so null means that there is nothing left to collect.
    /// </summary>
    private (Money Won, Purse.Arrival Arrival)? reward_;
    private bool showFbLoginPopup_;

    private static ViralController Keys => ViralController.Instance;
    private static UserModel User => UserController.GetCurrentUser()!;
    /// <summary>Whether the chest gives only cash.</summary>
    private static bool IsCashOnly => ExperimentController.Variant(ExperimentNames.LUCKY_CHEST_COIN_V1) == 2;

    protected override void OnCreated()
    {
        foreach (var key in Key) key.OnViralKeyUsedAction = OnViralKeyUsed;
    }

    public void OnPopupEnable()
    {
        Follow(Keys.KeysChanged, Renew);
        OnPopupInitialize();
        OfferFriends();
    }

    /// <summary>Gives the player what was won, and tells the server of the keys that were used, however the popup is closed.</summary>
    public void OnPopupDisable()
    {
        Cancel(nameof(OpenWhenThereIsALine));
        if (ViralController.NullableInstance is not { } keys) return;
        reward_?.Arrival.Dispose();
        (reward_, showFbLoginPopup_) = (null, false);
        // Closing doesn't wait for the answer; Log.Watch gets the task.
        Log.Watch(keys.ProcessViral());
    }

    /// <summary>Shows new keys, but not while keys are on their way to their locks, or while the player looks at what was won.</summary>
    private void Renew()
    {
        // With one lock open and a second key in flight, lockOpenInitiated_ is 2 and UsedKeys 1: a
        // redraw now would count the locks anew under the flying key.
        if (!rewardAnimating_ && reward_ == null && lockOpenInitiated_ == UsedKeys) OnPopupInitialize();
    }

    /// <summary>
    /// Builds the whole view anew and clears rewardAnimating_, so it also ends a failed or finished
    /// opening. It leaves reward_ as it is: callers see to it that nothing is waiting to be
    /// collected.
    /// </summary>
    private void OnPopupInitialize()
    {
        (rewardAnimating_, UsedKeys) = (false, 0);
        SetClosable(true);
        Utils.HideSpinner(Chest.Object);
        var (inbox, next) = (Keys.Keys, 0);
        luckyCardCount_ = DuzuCache.LuckyCardSeenCount = inbox.Count;
        // Keys go in the order of the inbox to places whose locks are closed. With lock 2 open and
        // two keys waiting, the first key goes to place 1 and the second to place 3.
        for (var i = 0; i < Key.Length; i++)
        {
            // Comes first, as it drops the former sender: a place that gets neither a key nor an
            // open lock stays free.
            Key[i].Reset(i + 1);
            var isOpened = Keys.IsOpened(i + 1);
            Lock[i].Art = isOpened ? OpenLockArt : "Art/lock";
            if (isOpened)
            {
                UsedKeys++;
                Key[i].SetState(LuckyViralKeyUI.ViralState.USED);
            }
            else if (next < inbox.Count) Key[i].InitializeKey(inbox[next++]);
        }
        // Equal counts mean that no key is in flight, which Renew and ResetCards rely on.
        lockOpenInitiated_ = UsedKeys;
        ChestPicture.Art = "Art/chest-lucky";
        RewardLayer.SetActive(false);
        foreach (var lockOnIt in Lock) lockOnIt.Object.SetActive(true);
        CollectButton.Object.SetActive(false);
        SendButton.SetActive(true);
        UpdateProgressBar(0);
        setUpInfoPanel();
        ShowKeysLeft();
        updateDailyLimitText();
        TW.StatsController.CountV2("chest", UsedKeys, "state", $"{UsedKeys}", User.GetLuckyChestName);
        // Redraws can follow one another; without this, an earlier schedule would go on beside the
        // new one.
        Cancel(nameof(OpenWhenThereIsALine));
        // All locks are open here when the last key landed but the chest couldn't be opened.
        if (UsedKeys == Lock.Length) Schedule(OpenWhenThereIsALine, UntilOpened, UntilOpened);
    }

    /// <summary>Opens the chest as soon as there is a connection, when the last key was used without one.</summary>
    private void OpenWhenThereIsALine()
    {
        // The schedule goes on, so the next beat tries again.
        if (NetworkController.Instance.IsUserOffline()) return;
        Cancel(nameof(OpenWhenThereIsALine));
        // Does what OnViralKeyUsed does for the last key: until the answer comes, Renew and the
        // back button mustn't disturb the chest.
        rewardAnimating_ = true;
        SetClosable(false);
        OpenChest();
    }

    /// <summary>
    /// The spinner stays until OnViralClaimed or OnPopupInitialize hides it.
    /// </summary>
    private void OpenChest()
    {
        Utils.ShowSpinner(Chest.Object);
        Log.Watch(Keys.ProcessViral());
    }

    private void setUpInfoPanel()
    {
        // Null when there is no data for the player's chest; the panel is hidden then, and its
        // numbers are 0.
        var chest = ConfigurationController.Instance.LuckyChestConfiguration.GetLuckyChestData(User.GetLuckyChestName);
        InfoPanel.SetActive(chest != null);
        CoinsInside.SetActive(!IsCashOnly);
        MaxCoins.Text = Utils.GetLocaleNumber(chest?.MaxCoins ?? 0);
        MaxCash.Text = Utils.GetLocaleNumber(chest?.MaxCash ?? 0);
    }

    private void ShowKeysLeft() => KeysLeft.UpdateTokenAndRefresh("KEYS_LEFT", ("NUM", $"{luckyCardCount_}"));

    private void updateDailyLimitText()
    {
        var limits = User.LuckyMetaData;
        // A maxOpenPerDay of -1 means that there is no limit to show.
        DailyLimit.Object.SetActive(limits.maxOpenPerDay != -1);
        DailyLimit.UpdateTokenAndRefresh(limits.OpensLeft > 0 ? "LUCKY_DAILY_LIMIT_CHEST_PROG" : "LUCKY_DAILY_LIMIT_CHEST_DONE",
            ("NUM", $"{limits.OpensLeft}"));
    }

    /// <summary>
    /// With two of three locks open the text is 2/3 and the bar stands at 2 of 3. A duration of 0
    /// sets the bar at once, as a redraw needs; otherwise it runs there.
    /// </summary>
    private void UpdateProgressBar(float duration)
    {
        FillText.Text = $"{UsedKeys}/{Lock.Length}";
        FillBar.Max = Lock.Length;
        if (duration == 0) FillBar.Value = UsedKeys;
        else FillBar.Run(UsedKeys, duration);
    }

    /// <summary>
    /// Covers the close button and the overlay, either of which may be missing. OnBack has its own
    /// check of rewardAnimating_.
    /// </summary>
    private void SetClosable(bool isClosable)
    {
        foreach (var way in new[] { PopupComponent.CloseButton, PopupComponent.OverLay })
            if (way != null) way.Interactable = isClosable;
    }

    /// <param name="index">The number of the lock, from 1; -1 asks for more keys.</param>
    private void OnViralKeyUsed(int index)
    {
        if (index < 0)
        {
            OnSendKeysPressed();
            return;
        }
        luckyCardCount_--;
        ShowKeysLeft();
        // Counted when the key sets off, not when it lands. With three locks, the third press
        // makes it 3, and the popup can't be closed while that key flies and the chest opens.
        if (++lockOpenInitiated_ == Lock.Length)
        {
            rewardAnimating_ = true;
            SetClosable(false);
        }
        // The copy lies in the popup's own object, so the flight's target is converted to the
        // popup's coordinates below.
        var key = Key[index - 1].TakeKey(Object);
        SoundManager.Instance.PlaySound(SOUNDS.DUZU_CARD_FROM_CHEST, SOUNDPOOL.COMMON);
        _ = key.Frame.Scale(.6f, KeyFlyDuration);
        Lock[index - 1].Frame.ShakeRotation(9, KeyFlyDuration, 6);
        key.Frame.MoveLocal(Frame.ToLocal(Lock[index - 1].Frame.Position), KeyFlyDuration).Ease(Ease.InOutQuad).OnComplete(() =>
        {
            key.Destroy();
            TW.StatsController.CountV2("debug", 1, "viral", "keyAnim", $"{index}");
            // The lock opens through the queue: two keys that land together still open their locks
            // one after the other.
            ActionUseKey.Create(index).RunAction();
        });
    }

    /// <summary>Opens a lock to which its key has come.</summary>
    internal void OpenLock(int index, Action opened)
    {
        // The popup was closed meanwhile, and came back with this lock open.
        if (Lock[index - 1].Art == OpenLockArt)
        {
            // OnPopupInitialize has counted this lock already, so UsedKeys stays. The callback
            // must still run, or the action would never complete and hold up the keys behind it.
            opened();
            return;
        }
        // Rises only when the key has landed; once it has caught up with lockOpenInitiated_,
        // redraws are allowed again.
        UsedKeys++;
        Lock[index - 1].Art = OpenLockArt;
        Utils.PunchScale(Lock[index - 1].Object, .4f, .3f);
        SoundManager.Instance.PlaySound(SOUNDS.DUZU_CHEST_SHAKE_COMMON, SOUNDPOOL.COMMON);
        UpdateProgressBar(FillBarDuration);
        Tween.Call(FillBarDuration, () =>
        {
            OnLockAnimComplete();
            // Only now the next key may open its lock: it would count for this one, too.
            opened();
        }).Target(this);
    }

    /// <summary>Opens the chest after its last lock.</summary>
    private void OnLockAnimComplete()
    {
        TW.StatsController.CountV2("debug", 1, "viral", "OnLockAnimComplete", "complete");
        if (UsedKeys < Lock.Length) return;
        // The keys are remembered, and used when there is a line again.
        if (Utils.CheckAndShowOfflinePopup())
        {
            // Both counts equal Lock.Length here, so this redraws: the popup can be closed again,
            // and OpenWhenThereIsALine starts to wait for the connection.
            ResetCards();
            return;
        }
        OpenChest();
    }

    /// <summary>Brings the keys back to their places, unless others are on their way to their locks.</summary>
    internal void ResetCards()
    {
        // When it does redraw, the spinner goes and the popup can be closed again, which matters
        // after an opening that failed.
        if (lockOpenInitiated_ == UsedKeys) OnPopupInitialize();
    }

    /// <summary>
    /// From here on the popup owns the arrival and disposes of it, at collecting or at closing.
    /// </summary>
    internal void OnViralClaimed(Money won, Purse.Arrival arrival)
    {
        Utils.HideSpinner(Chest.Object);
        (reward_, rewardAnimating_, showFbLoginPopup_) = ((won, arrival), true, User.LuckyMetaData.showFbLoginPopup);
        TW.StatsController.CountV2("debug", 1, "viral", "anim", "openChest");
        ChestPicture.Art = "Art/chest-lucky-open";
        Utils.PunchScale(Chest.Object, .15f, .4f);
        SoundManager.Instance.PlaySound(SOUNDS.WIN_POPUP, SOUNDPOOL.COMMON);
        foreach (var lockOnIt in Lock) lockOnIt.Object.SetActive(false);
        InfoPanel.SetActive(false);
        RewardLayer.SetActive(true);
        (CoinsText.Text, CashText.Text) = (Utils.GetLocaleNumber(won.Coins), Utils.GetLocaleNumber(won.Cash));
        CoinReward.SetActive(won.Coins > 0);
        CashReward.SetActive(won.Cash > 0);
        SendButton.SetActive(false);
        foreach (var item in new[] { CoinReward, CashReward })
        {
            item.Frame.Scale = Vector2.Zero;
            item.Frame.Scale(1, RewardFlyDuration).Ease(Ease.OutBack);
        }
        // The claim may have changed how many chests are left for today.
        updateDailyLimitText();
        Tween.Call(RewardFlyDuration, () =>
        {
            TW.StatsController.CountV2("debug", 1, "viral", "OnChestAnimComplete", "complete");
            // The popup was closed during the animation, and the reward is gone: the collect
            // button would have nothing to give.
            if (reward_ == null) return;
            CountRewardLayer("chestOpen");
            rewardAnimating_ = false;
            CollectButton.Object.SetActive(true);
            SetClosable(true);
        }).Target(this);
    }

    /// <summary>
    /// While the chest opens or the reward flies, the press is swallowed. With a reward on show it
    /// collects instead of closing; without one, false leaves the press to the caller.
    /// </summary>
    public override bool OnBack()
    {
        if (rewardAnimating_) return true;
        if (reward_ == null) return false;
        Log.Watch(OnChestCollectCliked());
        return true;
    }

    private async Task OnChestCollectCliked()
    {
        // The reward is taken out before the first await, so a second press finds null, and
        // OnPopupDisable can't dispose of the same arrival again.
        if (reward_ is not { } reward) return;
        (reward_, rewardAnimating_) = (null, true);
        SoundManager.Instance.PlayClickSound();
        TWLogger.LogAnalyticsEvent(ConstantsDuzu.ANALYTICS_EARN_VIRTUAL_CURRENCY, new TWLogger.Parameter("coin", reward.Won.Coins),
            new TWLogger.Parameter("cash", reward.Won.Cash));
        CollectButton.Object.SetActive(false);
        try
        {
            // The winnings are split in two, so that coins start from the coin picture and cash
            // from the cash picture. The arrival is disposed of even if the flight fails.
            await ActionFlyNewRewardToHud.Create(reward.Arrival, PopupComponent,
                [.. FlyingReward.Of(reward.Won with { Cash = 0 }, CoinReward.Frame), .. FlyingReward.Of(reward.Won with { Coins = 0 }, CashReward.Frame)])
                .Fly();
        }
        finally { reward.Arrival.Dispose(); }
        // The close button works during the flight, so the popup may be gone by now.
        if (!IsRunning) return;
        CountRewardLayer("chestClosed");
        OnPopupInitialize();
        OfferFriends();
    }

    private static void CountRewardLayer(string what) =>
        TW.StatsController.CountV2("debug", 1, "viral", "OnRewardChestRefreshAnimComplete", what, "complete");

    /// <summary>Tells a guest where to find more friends.</summary>
    private void OfferFriends()
    {
        // showFbLoginPopup_ is set by a claim, so this is true only after a chest was opened, and
        // not once the cached flag is set.
        var isFirst = showFbLoginPopup_ && !DuzuCache.FbLoginPopupOnDailyLuckyChestShown;
        // The && binds before the ||: a guest without linked accounts is told the first time, or
        // whenever no opens are left. With two left and not the first time, nothing is shown.
        if (User.Snid != SNUID.GUEST || LoginAccountController.Instance.HasAnyLinkedProviders() || !isFirst && User.LuckyMetaData.OpensLeft > 0) return;
        if (isFirst) TW.StatsController.CountV2("popup", 1, "get_more_friends", "tk_chest_opens");
        else TW.StatsController.CountV2("popup", 1, "lucky_chest_fb_login_popup");
        // Set in both cases, so the message about used-up chests also takes the place of the first
        // one.
        DuzuCache.FbLoginPopupOnDailyLuckyChestShown = true;
        ActionShowPopup.Create(POPUPS.GET_MORE_FRIENDS_POPUP).RunAction();
    }

    private void ShowLuckyChestHelpPopup()
    {
        SoundManager.Instance.PlayClickSound();
        ActionShowPopup.Create(POPUPS.LUCKY_CHEST_HELP).RunAction();
    }

    private void OnSendKeysPressed()
    {
        TW.StatsController.CountV2("chest", 1, "send_key_button");
        SoundManager.Instance.PlayClickSound();
        ActionShowPopup.Create(GetMoreFriendsPopup.IsDue ? POPUPS.GET_MORE_FRIENDS_POPUP : POPUPS.LUCKY_CHEST_FRIEND).RunAction();
    }
}

/// <summary>Lets a key open its lock. Keys do so one after the other, however fast they were used.</summary>
public sealed class ActionUseKey : AbstractAction
{
    private int index_;

    public static ActionUseKey Create(int index)
    {
        TW.StatsController.CountV2("debug", 1, "viral", "ActionUseKey", "create");
        return new() { index_ = index };
    }

    /// <summary>
    /// The next key waits until this one calls Complete, which OpenLock does after the bar has
    /// filled.
    /// </summary>
    public override bool IsQueueable() => true;
    public override void ForceStop() { }

    public override void Start()
    {
        // Without the popup there is no lock to show, but the action must complete all the same,
        // or the queue would stand still.
        if (PopupController.Instance.GetPopup(POPUPS.LUCKY_CHEST_POPUP, true)?.GetComponent<LuckyChestPopup>() is { } chest) chest.OpenLock(index_, Complete);
        else Complete();
    }

    private void Complete()
    {
        TW.StatsController.CountV2("debug", 1, "viral", "ActionUseKey", "complete");
        OnComplete();
    }
}

/// <summary>Opens the chest, when all locks are open.</summary>
public sealed class ActionOnLuckyChestClaim : AbstractAction
{
    private Money claimed_;
    /// <summary>
    /// Passed on to the popup if it's open. Otherwise Start leaves it untouched, and IsShown stays
    /// false to tell the creator so.
    /// </summary>
    private Purse.Arrival arrival_ = null!;

    /// <summary>Whether the chest's popup was open, and shows what was won.</summary>
    internal bool IsShown { get; private set; }

    public static ActionOnLuckyChestClaim Create(long claimedCoins, long claimedCash, Purse.Arrival arrival)
    {
        TW.StatsController.CountV2("debug", 1, "viral", "ActionOnLuckyChestClaim", "create");
        return new() { claimed_ = new(claimedCoins, claimedCash, 0), arrival_ = arrival };
    }

    public override bool IsQueueable() => false;
    public override void ForceStop() { }

    public override void Start()
    {
        if (PopupController.Instance.GetPopup(POPUPS.LUCKY_CHEST_POPUP, true)?.GetComponent<LuckyChestPopup>() is not { } chest) return;
        IsShown = true;
        chest.OnViralClaimed(claimed_, arrival_);
        TW.StatsController.CountV2("debug", 1, "viral", "ActionOnLuckyChestClaim", "complete");
    }
}

/// <summary>Leaves the chest closed: some locks are still to be opened, or the keys weren't taken.</summary>
public sealed class ActionResetLuckyChestUI : AbstractAction
{
    /// <summary>
    /// Changes only what is counted; the popup is reset the same way in both cases.
    /// </summary>
    private bool error_;

    public static ActionResetLuckyChestUI Create(bool error)
    {
        TW.StatsController.CountV2("debug", 1, "viral", "ActionResetLuckyChestUI", "create");
        return new() { error_ = error };
    }

    public override bool IsQueueable() => false;
    public override void ForceStop() { }

    public override void Start()
    {
        TW.StatsController.CountV2("debug", 1, "viral", "ActionResetLuckyChestUI", error_ ? "error" : "complete");
        PopupController.Instance.GetPopup(POPUPS.LUCKY_CHEST_POPUP, true)?.GetComponent<LuckyChestPopup>()?.ResetCards();
    }
}

/// <summary>Shows a lucky key with its sender, or a free place for one.</summary>
public sealed class LuckyViralKeyUI : Component
{
    /// <summary>
    /// DEFAULT is a free place, UNUSED holds a key that can be pressed, and USED belongs to a lock
    /// that is open or about to be.
    /// </summary>
    public enum ViralState { DEFAULT = 0, USED = 1, UNUSED = 2 }

    [Bound] private Portrait ProfilePic = null!;
    [Bound] private Picture KeyPicture = null!;
    [Bound] private SceneObject NoKeyLayer = null!, UsedKeyLayer = null!, KeyLayer = null!;
    [Bound] private PlayerNameUI UserName = null!;
    [Bound] private Button UseButton = null!;
    /// <summary>
    /// Null for a free place. It's kept after the key is used, so State has to be checked as well.
    /// </summary>
    private InboxViralData? viral_;

    /// <summary>Called with the lock that is to be opened, or with -1 when the player would like more keys.</summary>
    public Action<int> OnViralKeyUsedAction { private get; set; } = static _ => { };
    public ViralState State { get; private set; }
    /// <summary>The number of the key's lock, from 1.</summary>
    public int Offset { get; private set; }

    public void Reset(int offset)
    {
        (Offset, viral_) = (offset, null);
        SetState(ViralState.DEFAULT);
    }

    public void InitializeKey(InboxViralData viral)
    {
        viral_ = viral;
        SetState(ViralState.UNUSED);
        var friend = FriendController.People.getFriendByPid(SenderPid);
        ProfilePic.Show(SenderPid, friend?.SnAvatarId ?? GetDummyUserProfileId(viral.Snuid));
        // A friend's own name comes first, then the translated name of a sender listed in
        // LuckyHouse.Avatars, then the name in the request. The translated one is shown in full.
        var ours = GetDummyUserName(viral.Snuid, DuzuCache.Language);
        var name = friend?.Name is { Length: > 0 } known ? known : ours ?? viral.Sender;
        // Players' names may be of any length.
        UserName.SetData(name == ours ? name : Utils.TruncateString(name), friend == null ? ""
            : NameInGoldController.OfFriend(SenderPid, ProfileServiceController.Instance.Get(SenderPid).GetValueOrDefault(SenderPid)?.NameLook ?? ""));
        // The English name is counted beside the shown one, so that counts can be compared across
        // languages.
        TW.StatsController.CountV2("chest", 1, "viral", viral.Snuid.Length > 0 ? viral.Snuid : SenderPid, name,
            GetDummyUserName(viral.Snuid, Languages.ENGLISH) ?? "");
    }

    /// <summary>
    /// A request carries either a player id or a social network id; the latter is looked up among
    /// the friends. Empty without a key.
    /// </summary>
    private string SenderPid => viral_ is not { } viral ? "" : viral.Pid.Length > 0 ? viral.Pid : FriendController.People.GetPidForSnuid(viral.Snuid);

    public void SetState(ViralState state)
    {
        State = state;
        NoKeyLayer.SetActive(state == ViralState.DEFAULT);
        UsedKeyLayer.SetActive(state == ViralState.USED);
        KeyLayer.SetActive(state == ViralState.UNUSED);
        KeyPicture.Object.SetActive(true);
        // False without a user, too, as the pattern doesn't match null.
        UseButton.Interactable = UserController.GetCurrentUser() is { LuckyMetaData.OpensLeft: > 0 };
    }

    /// <summary>
    /// Null for a sender who isn't in LuckyHouse.Avatars, which the -1 below stands for; so the
    /// avatars' numbers mustn't be negative.
    /// </summary>
    private static string? GetDummyUserName(string id, Languages language) =>
        GetDummyUserProfileId(id) < 0 ? null : TWLanguageManager.Instance.GetText($"LUCKY_KEY_FROM_{id}", language);

    private static int GetDummyUserProfileId(string id) => LuckyHouse.Avatars.GetValueOrDefault(id, -1);

    private void OnViralKeyUsed()
    {
        SoundManager.Instance.PlayClickSound();
        var isOffline = Utils.CheckAndShowOfflinePopup();
        if (isOffline || State == ViralState.USED || viral_ is not { } viral)
        {
            if (isOffline) TW.StatsController.CountV2("chest", 1, "use_key", viral_?.Snuid ?? "", "user_offline");
            return;
        }
        // The key is assigned to its lock before it flies, so a popup closed in mid-flight can
        // come back with that lock open.
        ViralController.Instance.ProcessLuckyCardViral(viral.Vid, Offset, SenderPid);
        TW.StatsController.CountV2("chest", Offset, "use_key", viral.Snuid, viral.Vid);
        // The popup copies the key's picture during this call, so the state changes only
        // afterwards.
        OnViralKeyUsedAction(Offset);
        SetState(ViralState.USED);
    }

    private void OnGetKeys()
    {
        TW.StatsController.CountV2("chest", Offset, "send_key_friend");
        OnViralKeyUsedAction(-1);
    }

    /// <summary>Copies the key, so that it can fly; the copy belongs to the caller.</summary>
    public SceneObject TakeKey(SceneObject layer)
    {
        var key = KeyPicture.Object.Copy(layer);
        (key.Frame.AnchorMin, key.Frame.AnchorMax) = (new(.5f), new(.5f));
        // Set after the anchors, which also determine where a frame lies, so that the copy starts
        // exactly over the key.
        key.Frame.Position = KeyPicture.Frame.Position;
        return key;
    }
}
