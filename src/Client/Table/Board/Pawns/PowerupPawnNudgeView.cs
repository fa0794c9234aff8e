using System.Numerics;

namespace Duzu;

public static class PawnNudgeEmotion
{
    public const string SKULL = "sk", SCARED = "sc", HAPPY = "hp";

    public static string GetName(string emotion) => emotion switch { SKULL => "SKULL", SCARED => "SCARED", HAPPY => "HAPPY", _ => emotion };
}

public partial class ComponentHolder
{
    [Bound] public PowerupPawnNudgeView PawnNudge = null!;
}

/// <summary>Draws the eye to the pawn for which a power-up would do something now: it speaks, can't stand still, and a cell is lit.</summary>
public sealed class PowerupPawnNudgeView : Component
{
    private const int HomeCellIndex = -2, HomeTileCount = 4, SkullVibrationMs = 100;
    /// <summary>In heights of the pawn: between it and the bubble, and how much lower a bubble is that had to step aside.</summary>
    private const float TailTipToBubble = .1f, CornerDropPawnHeights = .25f;
    /// <summary>A pawn is covered when its middle is.</summary>
    private const float PawnBodyFraction = .6f;

    [Bound] private PawnAnimChatBubble Bubble = null!;

    private PowerupPawnNudgeData? _shownNudge;
    private Pawn? pawn_;
    private DuzuCell? _tintedCell;
    private ComponentHolder holder_ = null!;

    protected override void OnCreated()
    {
        holder_ = Object.GetComponentInParent<ComponentHolder>()!;
        Bubble.Hide();
    }

    public void Show(PowerupPawnNudgeData? nudge)
    {
        Stop();
        if (nudge == null || holder_.PawnManager.GetPawnById(nudge.PlayerIndex, nudge.PawnId) is not { } pawn) return;
        (_shownNudge, pawn_) = (nudge, pawn);
        var isHappy = nudge.Emotion == PawnNudgeEmotion.HAPPY;
        _tintedCell = isHappy ? holder_.boardComponent.GetBoardCell(HomeCellIndex, nudge.PlayerIndex, 0) : pawn.cell_;
        _tintedCell?.StartHighlightAnimation(isHappy ? DuzuCell.getLaneColor(GameController.Instance.GetColorOfPlayer(nudge.PlayerIndex, true))
            : nudge.Emotion == PawnNudgeEmotion.SCARED ? ConstantsDuzu.PREVIEW_RED : ConstantsDuzu.PREVIEW_ORANGE);
        pawn.Feel(PawnNudgeEmotion.GetName(nudge.Emotion));
        Bubble.Show(nudge.Emotion);
        PlaceBubble(pawn);
        if (nudge.Emotion == PawnNudgeEmotion.SKULL)
        {
            SoundManager.Instance.PlaySound(SOUNDS.DUZU_PAWN_KILL_ALERT, SOUNDPOOL.COMMON);
            Utils.VibrateDeviceForMiliseconds(SkullVibrationMs);
        }
        TW.StatsController.CountV2("powerups", 1, "pawn_powerup_nudge", "client_shown", PawnNudgeEmotion.GetName(nudge.Emotion), "", GameController.Instance.getCurrentGameInstanceId());
    }

    public void Stop()
    {
        if (_shownNudge == null) return;
        Bubble.Hide();
        _tintedCell?.StopHighlightAnimation();
        pawn_?.CalmDown();
        (_shownNudge, pawn_, _tintedCell) = (null, null, null);
    }

    public void OnPawnsMoved(IEnumerable<PawnProgressInfo> moved, IEnumerable<PawnIdentifier> killed)
    {
        if (_shownNudge is { } nudge && moved.Select(move => new PawnIdentifier(move.UserIndex, move.PawnId)).Concat(killed).Any(pawn => (pawn.UserIndex, pawn.PawnId) == (nudge.PlayerIndex, nudge.PawnId))) Stop();
    }

    /// <summary>Above the pawn; beside it, on the side away from the board's middle, when it would hide another one there or leave the board.</summary>
    private void PlaceBubble(Pawn pawn)
    {
        var body = pawn.Bounds;
        var size = Bubble.Bounds;
        var above = new Vector2(body.Center.X, body.Top + body.Height * TailTipToBubble + size.Height / 2);
        Bubble.PointAt(above, 0);
        var top = holder_.boardComponent.Frame.WorldBounds.Top;
        if (GameController.Instance.IsDashModeGame() || !CoversOther(pawn) && Bubble.Bounds.Top <= top) return;
        var homes = Enumerable.Range(0, HomeTileCount).Select(player => holder_.boardComponent.GetBoardCell(HomeCellIndex, player, 0)).OfType<DuzuCell>().ToArray();
        if (homes.Length < HomeTileCount) return;
        var side = body.Center.X >= homes.Average(home => home.Frame.Position.X) ? 1 : -1;
        Vector2 Corner(int to) => new(body.Center.X + (body.Width + size.Width) / 2 * to, Math.Min(above.Y - body.Height * CornerDropPawnHeights, top - size.Height / 2));
        Bubble.PointAt(Corner(side), side);
        if (!IsOnScreen(Bubble.Bounds)) Bubble.PointAt(Corner(-side), -side);
    }

    private bool CoversOther(Pawn pawn)
    {
        var bubble = Bubble.Bounds;
        return holder_.PawnManager.GetAllPawns().Exists(other => other != pawn && other.Bounds is var body
            && Math.Abs(body.Center.X - bubble.Center.X) < (body.Width * PawnBodyFraction + bubble.Width) / 2 && Math.Abs(body.Center.Y - bubble.Center.Y) < (body.Height * PawnBodyFraction + bubble.Height) / 2);
    }

    private bool IsOnScreen(in Box part) => holder_.Frame.WorldBounds is var screen && part.X >= screen.X && part.Right <= screen.Right;
}

/// <summary>What a pawn feels, above it.</summary>
public sealed class PawnAnimChatBubble : Component
{
    [Bound] private Picture Skull = null!, Emoji = null!;
    [Bound] private Frame Tail = null!;

    public Box Bounds => Frame.WorldBounds;

    public void Show(string emotion)
    {
        Object.SetActive(true);
        GetComponent<Animator>()!.Play("Beat");
        Skull.Object.SetActive(emotion == PawnNudgeEmotion.SKULL);
        Emoji.Object.SetActive(emotion != PawnNudgeEmotion.SKULL);
        Emoji.Art = emotion == PawnNudgeEmotion.HAPPY ? "Art/emoji-party" : "Art/emoji-wow";
    }

    /// <param name="middle">Where it lies.</param>
    /// <param name="side">1 when it's to the right of its pawn, -1 to the left, 0 above it.</param>
    public void PointAt(Vector2 middle, int side)
    {
        Frame.Position = middle;
        Tail.AnchoredPosition = Tail.AnchoredPosition with { X = -side * Frame.Width * .3f };
    }

    public void Hide() => Object.SetActive(false);
}
