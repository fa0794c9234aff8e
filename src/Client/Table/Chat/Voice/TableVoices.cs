using System.Numerics;

namespace Duzu;

/// <summary>Microphones on the pictures of a table where friends talk.</summary>
public sealed class TableVoices : Component
{
    protected override void OnCreated()
    {
        foreach (var seat in Object.GetComponentInParent<ComponentHolder>()!.PlayerController.playerComponents_)
            Views.Create<VoiceSeat>("Board/VoiceSeat", seat.Object);
    }
}

/// <summary>Tells whoever waits at a private table that friends talk there.</summary>
public sealed class VoiceSign : Component
{
    protected override void OnEnabled() => Object.SetActive(OnGameAVManager.Instance.IsTalking);
}

/// <summary>
/// Shows whether the player at a seat can be heard, and how loud they speak. A press opens or closes the microphone of the player on this device, and mutes
/// anybody else.
/// </summary>
public sealed class VoiceSeat : Component
{
    private const float Grows = .5f, AtCorner = 12;

    [Bound] private Frame voiceOb = null!, MicFillImage = null!;
    [Bound] private Looks Face = null!;
    [Bound] private SceneObject micEnabledLayer = null!, micDisabledLayer = null!, micMuteLayer = null!;
    private PlayerComponent seat_ = null!;
    private Vector2 atPicture_;
    private float level_;

    private static OnGameAVManager Voices => OnGameAVManager.Instance;
    private GamePlayer? Player => GameController.Instance.Game?.GetPlayerByIndex(seat_.Index);
    private bool IsMe => seat_.Index == GameController.Instance.MyIndex;

    protected override void OnCreated()
    {
        seat_ = Object.GetComponentInParent<PlayerComponent>()!;
        var fromMiddle = seat_.Frame.Width / 2 - 192;
        atPicture_ = new(seat_.Frame.AnchorMin.X > .5f ? fromMiddle : -fromMiddle, 74);
    }

    protected override void OnFrame()
    {
        var player = Voices.IsTalking ? Player : null;
        ShowMic(player);
        if (player == null || !voiceOb.Object.ActiveSelf) return;
        var isOpen = IsMe ? Voices.IsMicrophoneOpen : Voices.CanBeHeard(player.Pid);
        RefreshMicUI(isOpen, !IsMe && Voices.IsMuted(player.Pid));
        OnPlayerActivityCallback(isOpen ? Voices.LevelOf(player.Pid) : 0);
    }

    private void ShowMic(GamePlayer? player)
    {
        voiceOb.Object.SetActive(player != null && (IsMe || Voices.IsThere(player.Pid)));
        // The button that takes the game back from the server fills the seat, and has the microphone at its corner.
        voiceOb.AnchoredPosition = IsMe && seat_.GetAutoBot().isAutoBot
            ? new(-seat_.Frame.Width / 2 + AtCorner, seat_.Frame.Height / 2 - AtCorner)
            : atPicture_;
    }

    private void RefreshMicUI(bool isOpen, bool isMute)
    {
        Face.Set("open", isOpen);
        micMuteLayer.SetActive(isMute);
        micEnabledLayer.SetActive(isOpen);
        micDisabledLayer.SetActive(!isOpen && !isMute);
    }

    private void OnPlayerActivityCallback(float range)
    {
        level_ += (range - level_) * Math.Min(1, Clock.Delta * 12);
        if (level_ < .01f) level_ = 0;
        MicFillImage.Object.SetActive(level_ > 0);
        if (level_ > 0) MicFillImage.Scale = new(1 + Grows * level_);
    }

    private void OnVoiceChatClick()
    {
        SoundManager.Instance.PlayClickSound();
        if (Player is not { } player) return;
        if (!IsMe || Voices.IsMicrophoneOpen) ToggleMuteStatusVoiceChat(player);
        else AVController.CheckOrAskRequiredPermissions(isGranted => { if (isGranted) ToggleMuteStatusVoiceChat(player); });
    }

    private void ToggleMuteStatusVoiceChat(GamePlayer player)
    {
        var isMute = IsMe ? Voices.IsMicrophoneOpen : !Voices.IsMuted(player.Pid);
        TW.StatsController.CountV2("button", 1, IsMe ? "voice_status_self" : "voice_status_opponent", isMute ? "mute" : "unmute", IsMe ? "" : player.Pid);
        if (IsMe) Voices.OnMicrophonePressed();
        else Voices.MutePlayer(isMute, player.Pid);
    }
}
