using System.Numerics;

namespace Duzu;

/// <summary>A racer's way from the ground to the finish: their balloon, and the light that lies behind it.</summary>
public sealed class RaceProgressMarker : Component
{
    private const string IdleAnimationState = "idle", MovementAnimationState = "movement";
    private const float MoveTime = 2, PassTime = .7f, SwaysFor = 12;
    private const float PlateHeight = 140, MarkerHeight = 384, MarkerWidth = 220, LargestPart = .36f;
    private const int Balloons = 5;

    [Bound] private Frame racingObject = null!, progressionSlider = null!;
    [Bound] private Picture Balloon = null!;
    [Bound] private Portrait profilePicComponent = null!;
    [Bound] private SceneObject Computer = null!, completedTick = null!;

    private Tween? move_, pass_;
    private float way_;
    private bool isMine_;

    /// <summary>The picture of a lane's balloon: each has its own.</summary>
    internal static string ArtOf(int index) => $"Art/race-balloon-{index % Balloons + 1}";

    /// <summary>The part of the way that lies behind, from 0 to 1.</summary>
    public float Progress { get; private set; }
    public bool IsMoving => move_ is { IsDone: false };
    /// <summary>Told when the balloon has come in before the player's eyes.</summary>
    public event Action? OnCompleteProgression;

    private Animator Animator => racingObject.Object.GetComponent<Animator>()!;

    /// <summary>Lays the way anew, from the plate with the name to the finish above.</summary>
    protected override void OnRectChanged()
    {
        // A balloon that has just been passed, or passes another, would go back to its old size.
        pass_?.Kill(complete: true);
        var room = Frame.Height - PlateHeight;
        var scale = Math.Min(1, Math.Min(Frame.Width / MarkerWidth, room * LargestPart / MarkerHeight));
        racingObject.Scale = new(scale);
        way_ = room - scale * MarkerHeight;
        UpdateRacingObjectPosition(Progress);
    }

    public void Init(PlayerRaceEventData racer, int index, float progress)
    {
        move_?.Kill();
        Balloon.Art = ArtOf(index);
        Balloon.Image = RaceLevelController.Instance.Assets.GetSprite($"lobbyButtonTemplate-{index % Balloons + 1}");
        profilePicComponent.Show(racer.Pid, racer.Avatar);
        Computer.SetActive(racer.isComputer);
        completedTick.SetActive(progress >= 1);
        UpdateRacingObjectPosition(progress);
        isMine_ = RaceLevelController.IsMe(racer);
        // They don't sway in step.
        PlayIdleAnimation(index * Animator.Length / Balloons);
    }

    /// <summary>Lets the balloon sway. Other players' balloons rest after a while, as it takes long to draw much that moves.</summary>
    private void PlayIdleAnimation(float from = 0)
    {
        Wake().Play(IdleAnimationState, from);
        if (!isMine_) Schedule(() => Animator.Speed = 0, SwaysFor);
    }

    private Animator Wake()
    {
        CancelAll();
        Animator.Speed = 1;
        return Animator;
    }

    private void UpdateRacingObjectPosition(float normalizedValue)
    {
        Progress = normalizedValue;
        racingObject.AnchoredPosition = new(0, PlateHeight + way_ * normalizedValue);
        progressionSlider.Size = progressionSlider.Size with { Y = Math.Max(0, way_ * normalizedValue) };
    }

    public void SetProgression(float progress)
    {
        if (progress != Progress || IsMoving) MakeProgressAnimation(progress);
    }

    private void MakeProgressAnimation(float endValue)
    {
        move_?.Kill();
        Wake().Play(MovementAnimationState);
        move_ = Tween.To(() => Progress, UpdateRacingObjectPosition, endValue, MoveTime).Ease(Ease.InCubic).RealTime().Target(this).OnComplete(() =>
        {
            if (!IsRunning) return;
            completedTick.SetActive(endValue >= 1);
            PlayIdleAnimation();
            if (endValue >= 1) OnCompleteProgression?.Invoke();
        });
    }

    /// <param name="isAhead">Whether the balloon has passed another one; otherwise it was passed, and is rocked.</param>
    public void Pass(bool isAhead)
    {
        pass_?.Kill(complete: true);
        pass_ = isAhead ? racingObject.PunchScale(new Vector2(.14f), PassTime, 4) : racingObject.ShakeRotation(9, PassTime, 6);
    }
}

/// <summary>The picture of a balloon, without a racer.</summary>
public sealed class RaceBalloon : Component
{
    [Bound] private Picture Skin = null!;

    /// <summary>The number of its lane, from 0.</summary>
    public int Index { set => Skin.Art = RaceProgressMarker.ArtOf(value); }
}
