namespace Duzu;

/// <summary>The popup that starts a game, as the part of it that sells voice chat sees it.</summary>
public interface IStartUp
{
    /// <summary>Whether the player has the coins to start; who hasn't is told how to get some.</summary>
    bool IsEligibleToStart();
    void OnStartClicked();
}

// Whether friends talk at a private table. Who has nothing left of that finds here what brings more.
public abstract partial class OnlineStartPopUp
{
    /// <summary>Seconds of paid voice chat: when less is left, more of it is offered.</summary>
    private const long LittleTime = 86_400;

    [Bound] private SceneObject VoiceAvailableLayerV5 = null!;
    [Bound] private Toggle VoiceTick1V5 = null!;
    [Bound] private Label VoiceValidTextV5 = null!;
    [Bound] private SceneObject RechargeNowLayerV5 = null!;
    [Bound] private SceneObject voiceChatBuyLayer = null!;
    private bool voiceEnabled_;

    private static AVController Voice => AVController.Instance;

    private bool isVcAvailable() => Current == Screen.Friends && Voice.IsEligibleForVoiceChat();
    /// <summary>Whether the player wants to talk, and hasn't paid for it.</summary>
    protected bool IsVoiceMissing => voiceEnabled_ && !Voice.CanOpenTable;

    private void ListenToVoice()
    {
        voiceEnabled_ = false;
        Follow(Voice.Changed, OnVoiceChanged);
        Follow(Voice.TableBought, OnVoiceEnable);
        Schedule(UpdateVoiceChatTime, 1, 1);
    }

    private void VoiceTicked(bool isOn)
    {
        maxBetReference.ResetMaxBetUI();
        TW.StatsController.CountV2("button", 1, "enable_voice", isOn ? "checked" : "unchecked");
        SoundManager.Instance.PlayClickSound();
        setVoiceLayer(isOn);
        if (!IsVoiceMissing)
        {
            if (isOn && RerollSelection.Object.ActiveSelf) RerollSelection.SetFeedBack("ZD_VOICE_ENABLED");
            if (isOn) OnGameAVManager.Instance.AskOnce();
            return;
        }
        TriggerVcPayOptionStats(Voice.GetCashPack(), Voice.GetAdsPack());
    }

    private static void TriggerVcPayOptionStats(VoicePack? cashPack, VoicePack? adsPack)
    {
        if (cashPack != null) TW.StatsController.CountV2("debug", 1, "pay_options_voice", "cash");
        if (adsPack != null) TW.StatsController.CountV2("debug", 1, "pay_options_voice", "ad");
        TW.StatsController.CountV2("debug", 1, "pay_options_voice", "purchase");
    }

    private static void TriggerVcToggleStats(bool voiceAvailable) =>
        TW.StatsController.CountV2("debug", 1, "checkbox_voice", voiceAvailable ? "available" : "unavailable");

    public void setVoiceLayer(bool voiceTicked)
    {
        voiceEnabled_ = voiceTicked && isVcAvailable();
        OnGameAVManager.Instance.IsWanted = voiceEnabled_ && Voice.CanOpenTable;
        VoiceTick1V5.SetSilently(voiceEnabled_);
        VoiceAvailableLayerV5.SetActive(isVcAvailable());
        voiceChatBuyLayer.SetActive(IsVoiceMissing);
        if (IsVoiceMissing) GetComponent<VoiceChatPopup>()!.InitializeCashValue();
        OnVoiceLayerSet();
        if (!isVcAvailable()) return;
        TriggerVcToggleStats(Voice.CanOpenTable);
        UpdateVoiceChatTime();
        if (RechargeNowLayerV5.ActiveSelf) TW.StatsController.CountV2("debug", 1, "recharge_now_voice");
    }

    /// <summary>Shows whether a game can start: none can as long as <see cref="IsVoiceMissing"/>.</summary>
    protected abstract void OnVoiceLayerSet();

    private void UpdateVoiceChatTime()
    {
        if (!isVcAvailable()) return;
        VoiceValidTextV5.UpdateTextAndRefresh(VoiceChatPopup.BalanceText);
        RechargeNowLayerV5.SetActive(!Voice.IsFree && Voice.SecondsLeft is > 0 and <= LittleTime);
        if (IsVoiceMissing && !voiceChatBuyLayer.ActiveSelf) OnVoiceTimerEnd();
    }

    private void OnVoiceTimerEnd() => setVoiceLayer(false);

    private void OnVoiceChanged()
    {
        if (voiceChatBuyLayer.ActiveSelf && Voice.CanOpenTable) PopupController.Instance.HidePopup(POPUPS.VOICE_STORE_POPUP);
        setVoiceLayer(voiceEnabled_);
    }

    /// <summary>Starts the game once voice chat was bought for its table.</summary>
    private void OnVoiceEnable()
    {
        if (voiceEnabled_) OnStartClicked();
    }

    public bool IsEligibleToStart() => CheckCoins(Bet, "online_game_start");
}
