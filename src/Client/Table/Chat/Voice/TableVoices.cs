using System.Numerics;

namespace Duzu;

/// <summary>Microphones on the pictures of a table where friends talk.</summary>
public sealed class TableVoices : Component
{
    protected override void OnCreated()
    {
        foreach (var seat in Object.GetComponentInParent<ComponentHolder>()!.PlayerController.playerComponents_) Views.Create<VoiceSeat>("Board/VoiceSeat", seat.Object);
    }
}

/// <summary>Tells whoever waits at a private table that friends talk there.</summary>
public sealed class VoiceSign : Component
{
    protected override void OnEnabled() => Object.SetActive(OnGameAVManager.Instance.IsTalking);
}

/// <summary>Whether the player at a seat can be heard, and how loud they speak. A press opens the own microphone, and mutes the others.</summary>
public sealed class VoiceSeat : Component
{
    private const float Grows = .5f, AtCorner = 12;

    [Bound] private Frame Box = null!, MicFillImage = null!;
    [Bound] private Looks Face = null!;
    [Bound] private Picture Microphone = null!;
    private PlayerComponent seat_ = null!;
    private Vector2 atPicture_;
    private float level_;

    private static OnGameAVManager Voices => OnGameAVManager.Instance;
    private bool IsMe => seat_.Index == GameController.Instance.MyIndex;

    protected override void OnCreated()
    {
        seat_ = Object.GetComponentInParent<PlayerComponent>()!;
        var fromMiddle = seat_.Frame.Width / 2 - 192;
        atPicture_ = new(seat_.Frame.AnchorMin.X > .5f ? fromMiddle : -fromMiddle, 74);
    }

    protected override void OnFrame()
    {
        var player = Voices.IsTalking ? GameController.Instance.Game?.GetPlayerByIndex(seat_.Index) : null;
        Box.Object.SetActive(player != null && (IsMe || Voices.IsThere(player.Pid)));
        if (player == null || !Box.Object.ActiveSelf) return;
        // The way back for whoever was away fills the seat, and has the sign at its corner.
        Box.AnchoredPosition = IsMe && seat_.GetAutoBot().isAutoBot ? new(-seat_.Frame.Width / 2 + AtCorner, seat_.Frame.Height / 2 - AtCorner) : atPicture_;
        var isOpen = IsMe ? Voices.IsMicrophoneOpen : Voices.CanBeHeard(player.Pid);
        Face.Set("open", isOpen);
        Microphone.Art = isOpen ? "Art/mic" : !IsMe && Voices.IsMuted(player.Pid) ? "Art/speaker-off" : "Art/mic-off";
        var level = isOpen ? Voices.LevelOf(player.Pid) : 0;
        level_ += (level - level_) * Math.Min(1, Clock.Delta * 12);
        if (level_ < .01f) level_ = 0;
        MicFillImage.Object.SetActive(level_ > 0);
        if (level_ > 0) MicFillImage.Scale = new(1 + Grows * level_);
    }

    private void OnVoiceChatClick()
    {
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_1, SOUNDPOOL.COMMON);
        if (IsMe) Voices.OnMicrophonePressed();
        else if (GameController.Instance.Game?.GetPlayerByIndex(seat_.Index) is { } player) Voices.MutePlayer(!Voices.IsMuted(player.Pid), player.Pid);
    }
}
