using System.Numerics;

namespace Duzu;

/// <summary>A racer's balloon, on its way from the ground to the finish.</summary>
public sealed class RaceProgressMarker : Component
{
    private const string IdleAnimationState = "idle", MovementAnimationState = "movement";
    private const float MoveTime = 2, PassTime = .7f, SwaysFor = 12;
    private const int Balloons = 5;

    [Bound] private Picture Balloon = null!;
    [Bound] private Portrait profilePicComponent = null!;
    [Bound] private SceneObject Computer = null!, completedTick = null!;

    private Tween? move_, pass_;
    private (float From, float To) way_;
    private bool isMine_;

    /// <summary>Every lane has another one.</summary>
    internal static string ArtOf(int index) => $"Art/race-balloon-{index % Balloons + 1}";

    /// <summary>From 0 to 1.</summary>
    public float Progress { get; private set; }
    public bool IsMoving => move_ is { IsDone: false };

    /// <summary>Where the basket stands on the ground, and where it is at the finish, above the lane's foot.</summary>
    public void SetWay(float from, float to)
    {
        way_ = (from, to);
        UpdateRacingObjectPosition(Progress);
    }

    public void Init(PlayerRaceEventData racer, int index, float progress)
    {
        move_?.Kill();
        Balloon.Art = ArtOf(index);
        Balloon.Image = RaceEventController.Instance.Assets.GetSprite($"lobbyButtonTemplate-{index % Balloons + 1}");
        profilePicComponent.Show(racer.Pid, racer.Avatar);
        Computer.SetActive(racer.isComputer);
        completedTick.SetActive(progress >= 1);
        UpdateRacingObjectPosition(progress);
        isMine_ = RaceEventController.IsMe(racer);
        // They don't sway in step.
        Sway(index * GetComponent<Animator>()!.Length / Balloons);
    }

    /// <summary>After a while the others rest: much that moves is dear to draw.</summary>
    private void Sway(float from = 0)
    {
        Wake().Play(IdleAnimationState, from);
        if (!isMine_) Schedule(() => GetComponent<Animator>()!.Speed = 0, SwaysFor);
    }

    private Animator Wake()
    {
        CancelAll();
        var animator = GetComponent<Animator>()!;
        animator.Speed = 1;
        return animator;
    }

    private void UpdateRacingObjectPosition(float progress)
    {
        Progress = progress;
        Frame.AnchoredPosition = new(0, way_.From + (way_.To - way_.From) * progress);
    }

    public void SetProgression(float progress)
    {
        if (progress != Progress || IsMoving) MakeProgressAnimation(progress);
    }

    private void MakeProgressAnimation(float progress)
    {
        move_?.Kill();
        Wake().Play(MovementAnimationState);
        move_ = Tween.To(() => Progress, UpdateRacingObjectPosition, progress, MoveTime).Ease(Ease.InOutCubic).RealTime().Target(this).OnComplete(() =>
        {
            completedTick.SetActive(progress >= 1);
            Sway();
        });
    }

    /// <param name="isAhead">It has passed somebody; otherwise somebody's wake rocks it.</param>
    public void Pass(bool isAhead)
    {
        pass_?.Kill(complete: true);
        pass_ = isAhead ? Frame.PunchScale(new Vector2(.14f), PassTime, 4) : Frame.ShakeRotation(9, PassTime, 6);
    }
}

/// <summary>A balloon from afar.</summary>
public sealed class RaceBalloon : Component
{
    [Bound] private Picture Skin = null!;

    /// <summary>From 0, as the race's lanes.</summary>
    public int Index { set => Skin.Art = RaceProgressMarker.ArtOf(value); }
}
