using TW;

namespace Duzu;

/// <summary>
/// Friends who talk at a private table, or in a room. Everybody there hears the others. The own microphone opens with a game once the
/// player has allowed it, in a room when they want; it closes when they leave. While the game is put away, its table is silent.
/// </summary>
public sealed class OnGameAVManager : AbstractController<OnGameAVManager>
{
    /// <summary>Of the effects while the microphone is open: the others would hear them, too.</summary>
    private const float VC_ENABLED_SFX_VOLUME = .05f, VC_DISABLED_SFX_VOLUME = -1;

    private const float AfterStart = 1;

    private readonly HashSet<string> muted_ = [];
    /// <summary>Whose own microphones are closed, as the table says.</summary>
    private readonly HashSet<string> silent_ = [];
    private AVTalk? talk_;
    private string key_ = "";
    private bool isOpening_, isAsked_, wasOpen_;

    /// <summary>The next private table that the player opens is one for talking.</summary>
    public bool IsWanted { get; set; }
    public bool IsTalking => talk_ != null;
    public bool IsMicrophoneOpen { get; private set; }

    protected override void OnEnabled()
    {
        GamePlayUiEventSystem.Instance.Register(GamePlayUiEvent.GameReset, StopVoiceChat);
        SceneController.Instance.OnLobbySceneLoaded += LeaveTable;
    }

    protected override void OnDisabled()
    {
        if (SceneController.NullableInstance is { } scenes) scenes.OnLobbySceneLoaded -= LeaveTable;
        GamePlayUiEventSystem.Instance.Unregister(GamePlayUiEvent.GameReset, StopVoiceChat);
        StopVoiceChat();
    }

    private void LeaveTable(Scene _) => StopVoiceChat();

    protected override void OnPaused(bool isPaused)
    {
        if (isPaused)
        {
            wasOpen_ = IsMicrophoneOpen;
            CloseMicrophone();
        }
        else if (wasOpen_) Log.Watch(OpenMicrophone(tellsWhy: false));
        UpdateMuteForAll(isPaused && GameController.NullableInstance?.Game != null);
    }

    private void UpdateMuteForAll(bool defaultMute)
    {
        foreach (var pid in People)
            if (defaultMute || IsMuted(pid)) talk_!.Mute(pid);
            else talk_!.UnMute(pid);
    }

    /// <summary>A table is entered, or its game begins.</summary>
    public void TakeTable(GameStatePacket table)
    {
        if (GameController.Instance.IsOffline()) return;
        IsWanted = false;
        silent_.Clear();
        silent_.UnionWith(Muted(table.selfMuteState));
        muted_.UnionWith(Muted(table.localMuteState));
        StartAVConversation(KeyOf(table.CurrentPlayerAvlTalkKeys));
        // The beginning of a game closes what is open.
        if (IsTalking && table is BootCollectPacket) Schedule(TryActivateVoiceForSelf, AfterStart);
    }

    /// <summary>Whoever has asked for another game has said whether the talk goes on.</summary>
    public void TakeRematch(RematchAckPacket table)
    {
        if (!GameController.Instance.IsOffline()) StartAVConversation(KeyOf(table.CurrentPlayerAvlTalkKeys));
    }

    /// <summary>Voices of other providers can't be had here: such a table is one without.</summary>
    private static string KeyOf(Dictionary<string, string>? keys) => keys == null || keys.ContainsKey("provider") ? "" : keys.GetValueOrDefault("channelKey", "");

    private static IEnumerable<string> Muted(Dictionary<string, bool>? state) => state?.Where(person => person.Value).Select(person => person.Key) ?? [];

    public void OnMuteUpdate(SelfMuteUpdateAckPacket news)
    {
        if (news.muteState) silent_.Add(news.pid);
        else silent_.Remove(news.pid);
    }

    /// <summary>Who comes back to the table finds it as it was.</summary>
    private static void TellTable(bool isMuted, string pid)
    {
        if (GameController.Instance.Game is { IsOfflineGame: false }) GameController.Instance.SendPacket(new SendMuteStatePacket(isMuted, pid), -1);
    }

    /// <summary>Nobody hears the player yet.</summary>
    public void StartAVConversation(string key)
    {
        if (key == key_) return;
        StopVoiceChat();
        if (key.Length == 0) return;
        key_ = key;
        var address = new UriBuilder(UserApiController.Instance.getActiveApiUrl()) { Path = "voice" };
        address.Scheme = address.Scheme == Uri.UriSchemeHttps ? Uri.UriSchemeWss : Uri.UriSchemeWs;
        talk_ = new(address.Uri, key, Stage.Sound, Stage.Microphone);
        talk_.JoinChannel();
        foreach (var pid in muted_) talk_.Mute(pid);
    }

    public void StopVoiceChat()
    {
        CloseMicrophone();
        talk_?.LeaveChannel();
        (talk_, key_) = (null, "");
    }

    public void OnMicrophonePressed()
    {
        TW.StatsController.CountV2("button", 1, IsMicrophoneOpen ? "mic_off" : "mic_on", "game_screen");
        if (IsMicrophoneOpen) CloseMicrophone();
        else AskAndOpen();
    }

    private void AskAndOpen() => AVController.CheckOrAskRequiredPermissions(() => Log.Watch(OpenMicrophone(tellsWhy: true)));

    /// <summary>Friends who have come to talk are heard from the beginning. Who hasn't allowed it yet is asked once.</summary>
    public void TryActivateVoiceForSelf()
    {
        if (IsMicrophoneOpen || talk_ == null) return;
        if (RuntimePermissionController.GetPermissionStatus(RuntimePermission.MICRO_PHONE) == RuntimePermissionStatus.GRANTED) Log.Watch(OpenMicrophone(tellsWhy: false));
        else if (!isAsked_) AskAndOpen();
        isAsked_ = true;
    }

    private async Task OpenMicrophone(bool tellsWhy)
    {
        if (talk_ is not { } talk || isOpening_) return;
        isOpening_ = true;
        // Some systems take their time, or ask the player.
        var isThere = await Task.Run(talk.OpenMicrophone);
        isOpening_ = false;
        if (talk != talk_)
        {
            talk.CloseMicrophone();
            return;
        }
        IsMicrophoneOpen = isThere;
        if (isThere)
        {
            TellTable(false, DuzuCache.Pid);
            SoundManager.Instance.SetVolume(VC_ENABLED_SFX_VOLUME);
        }
        else if (tellsWhy) ActionShowGenericPopup.Create("VOICE_CHAT", "VOICE_NO_MICROPHONE", primaryButtonText: "OKAY_TOKEN").RunAction();
    }

    private void CloseMicrophone()
    {
        talk_?.CloseMicrophone();
        if (!IsMicrophoneOpen) return;
        IsMicrophoneOpen = false;
        if (GameController.NullableInstance != null) TellTable(true, DuzuCache.Pid);
        SoundManager.NullableInstance?.SetVolume(VC_DISABLED_SFX_VOLUME);
    }

    /// <summary>Whom the player doesn't want to read, they don't hear either.</summary>
    public bool IsMuted(string pid) => muted_.Contains(pid) || AbuseController.Instance.IsMuted(pid);

    public void MutePlayer(bool mute, string pid)
    {
        if (mute) muted_.Add(pid);
        else muted_.Remove(pid);
        if (mute) talk_?.Mute(pid);
        else talk_?.UnMute(pid);
        TellTable(mute, pid);
    }

    public IEnumerable<string> People => talk_?.People ?? [];
    public bool IsThere(string pid) => talk_?.IsThere(pid) == true;
    public bool CanBeHeard(string pid) => talk_?.IsMicrophoneOpen(pid) == true && !silent_.Contains(pid) && !IsMuted(pid);
    public float LevelOf(string pid) => pid == DuzuCache.Pid ? talk_?.OwnLevel ?? 0 : IsMuted(pid) ? 0 : talk_?.LevelOf(pid) ?? 0;
}
