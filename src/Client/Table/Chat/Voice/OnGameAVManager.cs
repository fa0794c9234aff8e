using System.Collections;
using TW;

namespace Duzu;

/// <summary>
/// Friends who talk at a private table, or in a room. Everybody there hears the others. The player's microphone opens with a game, if they have allowed it
/// before, and in a room when they want; it closes when they leave. While the game is put away, its table is silent.
/// </summary>
public sealed class OnGameAVManager : AbstractController<OnGameAVManager>
{
    /// <summary>The volume of effects while people talk.</summary>
    private const float VC_ENABLED_SFX_VOLUME = .05f, VC_DISABLED_SFX_VOLUME = -1;

    private const float AfterStart = 1;

    private readonly HashSet<string> localMuteState = [];
    /// <summary>The people whose own microphones are closed, as the table says.</summary>
    private readonly HashSet<string> selfMuteState = [];
    private AVTalk? talk_;
    private ChannelProfile? profile;
    private bool isOpening_, isAsked_, wasOpen_, isAway_;

    /// <summary>Whether the next private table that the player opens is one for talking.</summary>
    public bool IsWanted { get; set; }
    public bool IsTalking => talk_ != null;
    /// <summary>Whether the player is on the line. Until they are, nobody else is seen there, even if somebody talks.</summary>
    public bool IsConnected => talk_?.IsConnected == true;
    public bool IsMicrophoneOpen { get; private set; }

    protected override void OnEnabled()
    {
        Follow(GamePlayUiEventSystem.Instance[GamePlayUiEvent.GameReset], LeaveTable);
        Follow(SceneController.Instance.OnLobbySceneLoaded, LeaveVCChannel);
    }

    protected override void OnDisabled() => StopVoiceChat();

    private void LeaveTable()
    {
        StopVoiceChat();
        resetMuteStates();
    }

    /// <summary>Forgets whom the player has muted at one table, and who has closed their microphone there: the next table begins anew.</summary>
    private void resetMuteStates()
    {
        selfMuteState.Clear();
        localMuteState.Clear();
    }

    private void LeaveVCChannel(Scene _) => StopVoiceChat();

    protected override void OnPaused(bool isPaused)
    {
        isAway_ = isPaused;
        if (isPaused)
        {
            wasOpen_ = IsMicrophoneOpen || isOpening_;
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

    /// <summary>Joins the voices of the table that the player enters, if friends talk there.</summary>
    public void SocialOnRoomJoin(GameStatePacket table)
    {
        if (GameController.Instance.IsOffline()) return;
        IsWanted = false;
        selfMuteState.Clear();
        selfMuteState.UnionWith(Muted(table.selfMuteState));
        string[] unheard = [.. Muted(table.localMuteState)];
        if (!IsTalking) localMuteState.UnionWith(unheard);
        // Whom the player has muted, or wants to hear again, while the line to the table was cut.
        else foreach (var pid in localMuteState.Except(unheard).Concat(unheard.Except(localMuteState))) SendMuteState(localMuteState.Contains(pid), pid);
        StartAVConversation(table.CurrentPlayerAvlTalkKeys, table.RoomId);
        // The microphone was opened while the line to the table was cut.
        if (IsMicrophoneOpen && selfMuteState.Contains(DuzuCache.Pid)) SendMuteState(false, DuzuCache.Pid);
    }

    /// <summary>Asks for the microphone, only once, while no game waits for the player.</summary>
    public void AskOnce()
    {
        if (isAsked_ || AVController.IsMicPermissionGranted()) return;
        isAsked_ = true;
        AVController.CheckOrAskRequiredPermissions(isGranted =>
        {
            if (isGranted && GameController.Instance.IsActive()) TryActivateVoiceForSelf();
        });
    }

    /// <summary>Asks for the microphone at the table: whoever comes by a friend's code learns only there that people talk.</summary>
    public IEnumerator AskAtTable()
    {
        yield return Wait.Until(() => talk_ == null || GameController.Instance.IsActive()
            || PopupController.Instance.IsActive(BaseJoinPrivateTablePopup.GetPopupName()));
        if (talk_ != null && !GameController.Instance.IsActive()) AskOnce();
    }

    public void SocialOnGameStart(BootCollectPacket table)
    {
        SocialOnRoomJoin(table);
        // The beginning of a game closes what is open.
        if (IsTalking) Schedule(TryActivateVoiceForSelf, AfterStart);
    }

    /// <summary>Goes on with the voices in a rematch, or ends them: whoever has asked for the rematch has chosen that.</summary>
    public void TakeRematch(RematchAckPacket table)
    {
        if (!GameController.Instance.IsOffline()) StartAVConversation(table.CurrentPlayerAvlTalkKeys, GameController.Instance.Game?.RoomId ?? "");
    }

    private static IEnumerable<string> Muted(Dictionary<string, bool>? state) => state?.Where(person => person.Value).Select(person => person.Key) ?? [];

    public void processSelfMuteUpdateStatePacket(SelfMuteUpdateAckPacket news)
    {
        if (news.muteState) selfMuteState.Add(news.pid);
        else selfMuteState.Remove(news.pid);
    }

    /// <summary>Tells the table that somebody is muted, or isn't any more: a player who comes back finds it as it was.</summary>
    private static void SendMuteState(bool isMuted, string pid)
    {
        if (GameController.Instance.Game is { IsOfflineGame: false }) GameController.Instance.SendPacket(new SendMuteStatePacket(isMuted, pid), -1);
    }

    /// <summary>Goes on the line of a table or room; nobody hears the player yet.</summary>
    /// <param name="info">What the server gives the player for it; null where nobody talks.</param>
    /// <param name="name">The room.</param>
    public void StartAVConversation(Dictionary<string, string>? info, string name)
    {
        var next = new ChannelProfile(name, info ?? []);
        if (next.channelKey == profile?.channelKey) return;
        StopVoiceChat();
        if (!next.CanJoin)
        {
            if (next.channelKey.Length > 0) AVController.Instance.TellUnavailable();
            return;
        }
        profile = next;
        var address = new UriBuilder(UserApiController.Instance.getActiveApiUrl()) { Path = "voice" };
        address.Scheme = address.Scheme == Uri.UriSchemeHttps ? Uri.UriSchemeWss : Uri.UriSchemeWs;
        talk_ = new(address.Uri, DuzuCache.Pid, Stage.Sound, Stage.Microphone);
        talk_.JoinChannel(profile);
        foreach (var pid in localMuteState) talk_.Mute(pid);
        OnVCStart();
    }

    private static void OnVCStart() => SoundManager.Instance.SetVolume(VC_ENABLED_SFX_VOLUME);
    private static void OnVCStop() => SoundManager.NullableInstance?.SetVolume(VC_DISABLED_SFX_VOLUME);

    public void StopVoiceChat()
    {
        CloseMicrophone();
        if (talk_ == null) return;
        talk_.LeaveChannel();
        (talk_, profile) = (null, null);
        ApplicationController.NullableInstance?.VoiceRoomClosing();
        OnVCStop();
    }

    public void OnMicrophonePressed()
    {
        if (IsMicrophoneOpen) CloseMicrophone();
        // Who may not write isn't heard either.
        else if (ChatController.IsBanned) ChatController.ExplainBan("VOICE_CHAT");
        else AskAndOpen();
    }

    /// <summary>Closes the player's microphone when a ban begins, and says why.</summary>
    public void OnBanned(VoiceBanNews ban)
    {
        UserController.GetCurrentUser()?.BlockChat(ban.until);
        if (!IsMicrophoneOpen) return;
        CloseMicrophone();
        ChatController.ExplainBan("VOICE_CHAT");
    }

    private void AskAndOpen() => AVController.CheckOrAskRequiredPermissions(isGranted =>
    {
        if (isGranted) Log.Watch(OpenMicrophone(tellsWhy: true));
    });

    /// <summary>Opens the player's microphone, if they have allowed it: when a game begins, or when they allow it in the middle of one.</summary>
    public void TryActivateVoiceForSelf()
    {
        if (!IsMicrophoneOpen && !ChatController.IsBanned && AVController.IsMicPermissionGranted()) Log.Watch(OpenMicrophone(tellsWhy: false));
    }

    private async Task OpenMicrophone(bool tellsWhy)
    {
        if (talk_ is not { } talk || isOpening_) return;
        isOpening_ = true;
        // Some systems take their time, or ask the player.
        var isThere = await Task.Run(talk.OpenMicrophone);
        isOpening_ = false;
        if (talk != talk_ || isAway_)
        {
            talk.CloseMicrophone();
            return;
        }
        IsMicrophoneOpen = isThere;
        if (isThere) SendMuteState(false, DuzuCache.Pid);
        else if (tellsWhy) ActionShowGenericPopup.Create("VOICE_CHAT", "VOICE_NO_MICROPHONE", primaryButtonText: "OKAY_TOKEN").RunAction();
    }

    private void CloseMicrophone()
    {
        talk_?.CloseMicrophone();
        if (!IsMicrophoneOpen) return;
        IsMicrophoneOpen = false;
        if (GameController.NullableInstance != null) SendMuteState(true, DuzuCache.Pid);
    }

    /// <summary>Whether the player doesn't hear somebody's voice: they have muted it, or silenced that person altogether.</summary>
    public bool IsMuted(string pid) => localMuteState.Contains(pid) || AbuseController.Instance.IsSilenced(pid);

    public void MutePlayer(bool mute, string pid)
    {
        if (mute) localMuteState.Add(pid);
        else
        {
            localMuteState.Remove(pid);
            AbuseController.Instance.Hear(pid);
        }
        if (mute) talk_?.Mute(pid);
        else talk_?.UnMute(pid);
        SendMuteState(mute, pid);
    }

    public IEnumerable<string> People => talk_?.People ?? [];
    public bool IsThere(string pid) => talk_?.IsThere(pid) == true;
    public bool CanBeHeard(string pid) => talk_?.IsMicrophoneOpen(pid) == true && !selfMuteState.Contains(pid) && !IsMuted(pid);
    public float LevelOf(string pid) => pid == DuzuCache.Pid ? talk_?.OwnLevel ?? 0 : IsMuted(pid) ? 0 : talk_?.LevelOf(pid) ?? 0;
}
