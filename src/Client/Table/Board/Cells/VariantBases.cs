using System.Numerics;
using SkiaSharp;

namespace Duzu;

/// <summary>A base without a yard: it counts the player's points and shows the place they earn.</summary>
public sealed class RushBase : DuzuBase
{
    private const float swordAnimationDuration = .6f;
    /// <summary>How far the outermost cells are from the middle of the board, to the left and to the right.</summary>
    private const float LeftmostTilePosition = -RightmostTilePosition, RightmostTilePosition = 5.69f * Board.Unit;

    [Bound] private Label ScoreObj = null!;
    [Bound] private Rank RankObj = null!;
    /// <summary>The place to which a sword flies.</summary>
    [Bound] private SceneObject SwordObject = null!;
    [Bound] private SceneObject SwordTemplate = null!;

    protected override string PlateArt => "base-rush";

    public Rank GetRank() => RankObj;

    private void Show(bool visible)
    {
        ScoreObj.Object.SetActive(visible);
        RankObj.Object.SetActive(visible);
    }

    public override void ShowPlayerInfo()
    {
        base.ShowPlayerInfo();
        Show(true);
    }

    public override void HidePlayerInfo()
    {
        base.HidePlayerInfo();
        Show(false);
    }

    public override void Reset()
    {
        base.Reset();
        RankObj.Reset();
        SetScoreWithoutAnimation(0);
    }

    public override void OnPlayerLeft() { }

    public void SetScoreWithoutAnimation(int score) => ScoreObj.Text = $"{score}";

    public void ScoreIncrementAnimation(int score, Action onComplete)
    {
        var text = $"{score}";
        if (ScoreObj.Text == text)
        {
            onComplete();
            return;
        }
        ScoreObj.Text = text;
        new Sequence().Append(ScoreObj.Frame.Scale(2.5f, .3f)).Append(ScoreObj.Frame.Scale(3, .1f)).Append(ScoreObj.Frame.Scale(1, .2f))
            .Target(ScoreObj.Frame).OnComplete(onComplete).CompleteWhenStopped();
    }

    public void RankUpdateAnimation(int rank) => RankObj.RankAnimation(rank);

    /// <summary>Lets a sword fly from the cell of a capture to the player's points.</summary>
    public void KillSwordAnim(Vector2 fromPosition, Action onComplete)
    {
        var sword = SwordTemplate.Copy(Object);
        sword.SetActive(true);
        sword.Frame.Position = fromPosition;
        var flight = sword.Frame.Move(SwordObject.Frame.Position, 1.6f * swordAnimationDuration);
        if (Frame.Parent!.ToLocal(fromPosition).X is >= LeftmostTilePosition and <= RightmostTilePosition) flight.Ease(Ease.InBack);
        new Sequence().Append(flight).Append(sword.Frame.Scale(.73f, 1.6f * swordAnimationDuration)).Wait(.8f * swordAnimationDuration)
            .Append(sword.GetComponent<Picture>()!.Fade(0, .5f * swordAnimationDuration)).Target(sword)
            .OnKill(() =>
            {
                sword.Destroy();
                onComplete();
            });
    }
}

/// <summary>A base whose home lane is locked until its player has captured.</summary>
public sealed class BoltBase : DuzuBase
{
    [Bound] private BoltHomeLaneAnimBase m_BoltHomeLaneAnimBase = null!;

    public bool LaneUnlocked { get; private set; }

    public override void UpdateColor(SKColor colour)
    {
        base.UpdateColor(colour);
        m_BoltHomeLaneAnimBase.UpdateColor(colour);
    }

    public override void ShowPlayerInfo()
    {
        m_BoltHomeLaneAnimBase.UpdateLockStatus(!LaneUnlocked);
        base.ShowPlayerInfo();
    }

    public override void HidePlayerInfo()
    {
        m_BoltHomeLaneAnimBase.UpdateLockStatus(false);
        base.HidePlayerInfo();
    }

    public void SetLaneLockStatus(bool status) => LaneUnlocked = status;
    public void UpdateHomeLaneStatus(bool canEnterHouse) => m_BoltHomeLaneAnimBase.UpdateLaneAnimStatus(!canEnterHouse);

    /// <summary>Lets the lock spring open and the lane's cells light up; once only.</summary>
    public void OnLaneUnlocked(Action onComplete)
    {
        if (LaneUnlocked)
        {
            onComplete();
            return;
        }
        LaneUnlocked = true;
        SoundManager.Instance.PlaySound(SOUNDS.DUZU_LOCK_UNLOCK_2, SOUNDPOOL.GAME);
        m_BoltHomeLaneAnimBase.PlayUnlockAnimation(onComplete);
    }
}

/// <summary>The three layers of a plate in a player's colour.</summary>
public sealed record DashBaseColors(SKColor main, SKColor highlight, SKColor shadow);

/// <summary>Dash has no yards: a plate at the edge of the lanes tells whose pawns these are.</summary>
public sealed class DashDeathBase : DuzuBase
{
    private static readonly DashBaseColors
        redColor = new(new(0xE2, 0x3E, 0x4E), new(0xFF, 0x8D, 0x8F), new(0x8F, 0x1A, 0x33)),
        greenColor = new(new(0x2F, 0xA3, 0x60), new(0x8B, 0xD6, 0x9F), new(0x12, 0x5F, 0x3A)),
        yellowColor = new(new(0xFF, 0xCB, 0x3B), new(0xFF, 0xEE, 0xAE), new(0xB8, 0x77, 0x08)),
        blueColor = new(new(0x37, 0x83, 0xDE), new(0x9C, 0xC8, 0xFA), new(0x17, 0x3F, 0x8A));

    [Bound] private SceneObject playerData = null!;
    [Bound] private Picture highlight = null!;
    [Bound] private Picture shadow = null!;
    [Bound] private Picture Sign = null!;

    protected override void UpdateBaseColor()
    {
        var colors = ColourName switch { "red" => redColor, "green" => greenColor, "yellow" => yellowColor, _ => blueColor };
        (boxSprite.Color, highlight.Color, shadow.Color) = (colors.main, colors.highlight, colors.shadow);
        Sign.Art = $"Art/seat-mark-{ColourName}";
    }

    public override void ShowPlayerInfo()
    {
        base.ShowPlayerInfo();
        playerData.SetActive(true);
    }

    public override void HidePlayerInfo()
    {
        base.HidePlayerInfo();
        playerData.SetActive(false);
    }

    /// <summary>Shows that the player has left: the pawns are gone, the plate stays.</summary>
    public override void OnPlayerLeft()
    {
        base.OnPlayerLeft();
        playerData.SetActive(true);
    }
}

/// <summary>Factors and offsets with which some things are shown in Dash games.</summary>
public static class DashDeathModeUIModifiers
{
    public const float CaptureMovementDurationFactor = .7f;
    public const float ConfettiScaleFactor = 1.2f, ConfettiDurationFactor = 1.2f;
    public static readonly Vector2 ConfettiPositionDelta = new(0, 7.5f), ConfettiBurstPositionDelta = new(0, 2);
}
