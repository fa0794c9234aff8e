/*
 * Shows one nudge at a time: a bubble, a lit cell and a feeling on the pawn itself. Show ends the
 * previous nudge, then remembers the nudge, its pawn and the lit cell, which Stop uses to undo
 * exactly those. OnPawnsMoved calls Stop once the nudged pawn has moved or been killed. ShowBubble
 * places the PawnAnimChatBubble above the pawn, lets it step aside if needed, and only then
 * chooses its face and sound.
 */
using System.Numerics;

namespace Duzu;

public static class PawnNudgeEmotion
{
    public const string SKULL = "sk", SCARED = "sc", HAPPY = "hp";

    /// <summary>
    /// The short codes come with the nudge; the names go to the pawn and the shown count. An
    /// unknown code passes through unchanged.
    /// </summary>
    public static string GetName(string emotion) => emotion switch { SKULL => "SKULL", SCARED => "SCARED", HAPPY => "HAPPY", _ => emotion };
}

public partial class ComponentHolder
{
    [Bound] public PowerupPawnNudgeView PawnNudge = null!;
}

/// <summary>Draws the eye to the pawn for which a power-up would do something now: it speaks, can't stand still, and a cell is lit.</summary>
public sealed class PowerupPawnNudgeView : Component
{
    private const string ScaredEmojiID = "7", HappyEmojiID = "12";
    private const int HomeCellIndex = -2, HomeTileCount = 4, SkullVibrationMs = 100;
    /// <summary>Parts of the pawn's height: the gap between it and the bubble, and how much lower a bubble is that had to step aside.</summary>
    private const float TailTipToBubble = .1f, CornerDropPawnHeights = .25f;
    /// <summary>The part of a pawn, around its middle, that no bubble is to cover.</summary>
    private const float PawnBodyFraction = .6f;

    [Bound] private PawnAnimChatBubble _bubble = null!;

    /// <summary>
    /// Null means that nothing is shown; Stop and OnPawnsMoved rely on it.
    /// </summary>
    private PowerupPawnNudgeData? _shownNudge;
    private Pawn? pawn_;
    private DuzuCell? _tintedCell;
    private ComponentHolder holder_ = null!;

    protected override void OnCreated()
    {
        holder_ = Object.GetComponentInParent<ComponentHolder>()!;
        _bubble.Hide();
    }

    public void Show(PowerupPawnNudgeData? nudge)
    {
        // Runs before the checks, so a null nudge or a pawn that can't be found still clears the
        // old one.
        Stop();
        if (nudge == null || holder_.PawnManager.GetPawnById(nudge.PlayerIndex, nudge.PawnId) is not { } pawn) return;
        (_shownNudge, pawn_) = (nudge, pawn);
        TintCell(pawn, nudge);
        ShowBubble(pawn, nudge.Emotion);
        pawn.Feel(PawnNudgeEmotion.GetName(nudge.Emotion));
    }

    private void TintCell(Pawn pawn, PowerupPawnNudgeData nudge)
    {
        var isHappy = nudge.Emotion == PawnNudgeEmotion.HAPPY;
        // A happy pawn lights its player's home cell, the others the cell they stand on. The cell
        // is kept because the pawn may stand elsewhere by the time Stop runs.
        _tintedCell = isHappy ? holder_.boardComponent.GetBoardCell(HomeCellIndex, nudge.PlayerIndex, 0) : pawn.cell_;
        _tintedCell?.StartHighlightAnimation(isHappy ? DuzuCell.getLaneColor(GameController.Instance.GetColorOfPlayer(nudge.PlayerIndex, true))
            : nudge.Emotion == PawnNudgeEmotion.SCARED ? ConstantsDuzu.PREVIEW_RED : ConstantsDuzu.PREVIEW_ORANGE);
    }

    private void ShowBubble(Pawn pawn, string emotion)
    {
        _bubble.Object.SetActive(true);
        // The bubble is first put above the pawn, because the check that follows measures its
        // bounds there.
        _bubble.PointAt(Above(pawn), 0);
        MoveBubbleToOuterCornerIfCoveringPawn(pawn);
        // Skull has its own picture, sound and vibration; any emotion other than skull and happy
        // gets the scared emoji.
        if (emotion == PawnNudgeEmotion.SKULL)
        {
            _bubble.ShowSkull();
            SoundManager.Instance.PlaySound(SOUNDS.DUZU_PAWN_KILL_ALERT, SOUNDPOOL.COMMON);
            Utils.VibrateDeviceForMiliseconds(SkullVibrationMs);
        }
        else if ((emotion == PawnNudgeEmotion.HAPPY ? HappyEmojiID : ScaredEmojiID) is var emojiId && !_bubble.ShowEmoji(emojiId))
        {
            TW.StatsController.CountV2("powerups", 1, "powerup_pawn_nudge", "emoji_not_played", emotion, emojiId,
                GameController.Instance.getCurrentGameInstanceId());
            // Only the bubble goes: the lit cell and the pawn's feeling last until Stop, and the
            // nudge isn't counted as shown.
            _bubble.Hide();
            return;
        }
        TW.StatsController.CountV2("powerups", 1, "pawn_powerup_nudge", "client_shown", PawnNudgeEmotion.GetName(emotion), "",
            GameController.Instance.getCurrentGameInstanceId());
    }

    public void Stop()
    {
        if (_shownNudge == null) return;
        _bubble.Hide();
        _tintedCell?.StopHighlightAnimation();
        pawn_?.CalmDown();
        (_shownNudge, pawn_, _tintedCell) = (null, null, null);
    }

    public void OnPawnsMoved(IEnumerable<PawnProgressInfo> moved, IEnumerable<PawnIdentifier> killed)
    {
        // Pawns are compared by player index and pawn id; moves of others leave the nudge alone.
        if (_shownNudge is { } nudge
            && moved.Select(move => new PawnIdentifier(move.UserIndex, move.PawnId)).Concat(killed)
                .Any(pawn => (pawn.UserIndex, pawn.PawnId) == (nudge.PlayerIndex, nudge.PawnId)))
            Stop();
    }

    /// <summary>
    /// Gives the bubble's middle, with Y growing upwards. For a pawn with its top at 100 and a
    /// height of 50, and a bubble 40 high: 100 + 5 + 20 = 125, which leaves a gap of 5. The pattern
    /// always matches and only names the bounds.
    /// </summary>
    private Vector2 Above(Pawn pawn) =>
        pawn.Bounds is var body ? new(body.Center.X, body.Top + body.Height * TailTipToBubble + _bubble.Bounds.Height / 2) : default;

    /// <summary>Moves the bubble beside the pawn, away from the board's middle, when it would hide another pawn above it or leave the board.</summary>
    private void MoveBubbleToOuterCornerIfCoveringPawn(Pawn pawn)
    {
        // The bubble stays above the pawn in dash mode, when it neither covers a pawn nor passes
        // the board's top, or when the board has no middle.
        if (GameController.Instance.IsDashModeGame() || !BubbleCoversOtherPawn(pawn) && _bubble.Bounds.Top <= holder_.boardComponent.Frame.WorldBounds.Top
            || TryGetBoardCenter() is not { } center)
            return;
        // A pawn right at the middle counts as being on the right. If the outer side runs off the
        // screen, the inner side is taken without another check.
        var side = pawn.Bounds.Center.X >= center.X ? 1 : -1;
        MoveBubbleToCorner(pawn, side);
        if (!IsBubbleOnScreen()) MoveBubbleToCorner(pawn, -side);
    }

    private bool BubbleCoversOtherPawn(Pawn pawn)
    {
        var bubble = _bubble.Bounds;
        // Boxes overlap when their middles are closer than half their summed sizes, on both axes.
        // A pawn 50 wide counts as 30, so a bubble 70 wide covers it at less than 50 sideways.
        return holder_.PawnManager.GetAllPawns().Exists(other => other != pawn && other.Bounds is var body
            && Math.Abs(body.Center.X - bubble.Center.X) < (body.Width * PawnBodyFraction + bubble.Width) / 2
            && Math.Abs(body.Center.Y - bubble.Center.Y) < (body.Height * PawnBodyFraction + bubble.Height) / 2);
    }

    /// <summary>The middle of the board, between its homes; null where it has none.</summary>
    private Vector2? TryGetBoardCenter()
    {
        // Missing homes are dropped, and a middle is given only when all four are found, since the
        // average of fewer would lie off centre.
        var homes = Enumerable.Range(0, HomeTileCount).Select(player => holder_.boardComponent.GetBoardCell(HomeCellIndex, player, 0))
            .OfType<DuzuCell>().ToArray();
        return homes.Length < HomeTileCount ? null : homes.Aggregate(Vector2.Zero, (sum, home) => sum + home.Frame.Position) / HomeTileCount;
    }

    private void MoveBubbleToCorner(Pawn pawn, int side)
    {
        var (body, size, top) = (pawn.Bounds, _bubble.Bounds, holder_.boardComponent.Frame.WorldBounds.Top);
        // Sideways the edges just touch: a pawn 50 wide and a bubble 70 wide put the middles 60
        // apart. The minimum keeps the bubble's upper edge from passing the board's top.
        _bubble.PointAt(new(body.Center.X + (body.Width + size.Width) / 2 * side,
            Math.Min(Above(pawn).Y - body.Height * CornerDropPawnHeights, top - size.Height / 2)), side);
    }

    /// <summary>
    /// Only left and right are checked, as the move to the side already limits the height.
    /// </summary>
    private bool IsBubbleOnScreen() =>
        (holder_.Frame.WorldBounds, _bubble.Bounds) is var (screen, bubble) && bubble.X >= screen.X && bubble.Right <= screen.Right;
}

/// <summary>A bubble above a pawn, with what it feels.</summary>
public sealed class PawnAnimChatBubble : Component
{
    [Bound] private Picture m_skull = null!, Emoji = null!;
    [Bound] private Frame m_tail = null!;

    public Box Bounds => Frame.WorldBounds;

    public void ShowSkull() => Show(m_skull);

    /// <returns>False for an emoji that this version doesn't know.</returns>
    public bool ShowEmoji(string emojiId)
    {
        var emoji = ConfigurationController.Instance.EmojiConfiguration.GetInfo(emojiId);
        // An unknown emoji is recognised by its empty id, and leaves before any face or sound
        // changes.
        if (emoji.Id.Length == 0) return false;
        ItemArt.Show(Emoji, "emoji", emoji.Id);
        Show(Emoji);
        if (emoji.SoundName.Length > 0) SoundManager.Instance.PlaySound(emoji.SoundName, SOUNDPOOL.COMMON);
        return true;
    }

    private void Show(Picture face)
    {
        GetComponent<Animator>()!.Play("Beat");
        // Both faces are set each time, so the one from the last nudge disappears.
        m_skull.Object.SetActive(face == m_skull);
        Emoji.Object.SetActive(face == Emoji);
    }

    /// <param name="middle">The middle of the bubble.</param>
    /// <param name="side">1 when it's to the right of its pawn, -1 to the left, 0 above it.</param>
    public void PointAt(Vector2 middle, int side)
    {
        Frame.Position = middle;
        MoveTailToInnerEdge(side);
    }

    /// <summary>
    /// The tail moves against the bubble's side, towards the pawn: for a bubble 100 wide on the
    /// right, X is -30; above the pawn it is 0.
    /// </summary>
    private void MoveTailToInnerEdge(int bubbleSide) => m_tail.AnchoredPosition = m_tail.AnchoredPosition with { X = -bubbleSide * Frame.Width * .3f };

    public void Hide() => Object.SetActive(false);
}
