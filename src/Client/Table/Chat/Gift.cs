/*
 * Flies a gift to a player's picture, plays its effect there, then lands it on the seat or removes
 * it. ToUI and ToPid must be set before StartAnimation, since the table, its GiftController and
 * the receiver are found through them. RunAnimation takes State through its stages and ends in
 * ForceSwitchToIcon, which can also be called from outside to cut the show short. Both endings
 * pass through DestroyTheGift, which hands the object to GiftController.
 */
using System.Collections;
using System.Numerics;

namespace Duzu;

/// <summary>
/// A gift that doesn't stay also passes TO_ICON, but goes on to DESTROYED at once.
/// </summary>
public enum GiftState { SPWANED = 0, FLYING = 1, ANIMATING = 2, TO_ICON = 3, DESTROYED = 4 }

/// <summary>A gift: it flies to a player, shows what it can do, and stays on their picture, or is thrown and gone.</summary>
public sealed class Gift : Component
{
    /// <summary>
    /// Times are in seconds. Small is a scale of about 0.37; without the "f" the whole-number
    /// division would give 0.
    /// </summary>
    private const float Rises = .25f, Flies = .7f, Plays = 1, Lands = .4f, Small = 56f / 150;

    [Bound] private Picture Thing = null!;
    [Bound] private ParticleEmitter Bits = null!;
    private Animator animator_ = null!;
    private GiftData giftData_ = null!;

    public PlayerComponent ToUI { get; set; } = null!;
    public string ToPid { get; set; } = "";
    public GiftState State { get; private set; } = GiftState.SPWANED;

    private ComponentHolder Table => ToUI.Object.GetComponentInParent<ComponentHolder>()!;
    private GiftController Gifts => Table.GameSocialController.GiftController;

    protected override void OnCreated() => animator_ = GetComponent<Animator>()!;

    public void StartAnimation(ProfilePicComponent target, GiftData giftData)
    {
        giftData_ = giftData;
        ItemArt.Show(Thing, "gift", giftData.GiftId);
        StartRoutine(RunAnimation(target));
    }

    private static void Play(string sound)
    {
        if (sound.Length > 0) SoundManager.Instance.PlaySound("Sounds/" + sound, SOUNDPOOL.GIFT);
    }

    private IEnumerator RunAnimation(ProfilePicComponent target)
    {
        Frame.Scale = new(.2f);
        Play(giftData_.FirstAudioName);
        yield return Frame.Scale(1, Rises).Ease(Ease.OutBack);

        State = GiftState.FLYING;
        Play(giftData_.SecondAudioName);
        var flight = Frame.MoveThrough(Way(Frame.Position, target.Frame.Position), Flies, curved: false).Ease(Ease.InOutSine);
        // Waits for the flight and leaves a spark about every .04 seconds, so at most some 18 in
        // the .7 seconds.
        while (!flight.IsDone)
        {
            LeaveSpark();
            yield return Wait.Seconds(.04f);
        }

        // Called while this gift is still FLYING, so its State differs from that of one already
        // ANIMATING.
        Gifts.ForceSwitchPreviousAnimation(ToPid);
        State = GiftState.ANIMATING;
        Play(giftData_.ThirdAudioName);
        animator_.Play(giftData_.ThirdAnimationName);
        Bits.Arts = [ItemArt.Picture("gift", giftData_.GiftId)];
        Bits.Burst();
        yield return Wait.Seconds(Plays);
        ForceSwitchToIcon();
    }

    /// <summary>Ends the gift's animation. A gift that stays flies to its place on the seat, any other vanishes.</summary>
    public void ForceSwitchToIcon()
    {
        // Comes before Land starts, or it would stop that too. It also ends RunAnimation, which
        // would otherwise call this method a second time.
        StopAllRoutines();
        State = GiftState.TO_ICON;
        if (giftData_.StayInGift) StartRoutine(Land());
        else DestroyTheGift();
    }

    private IEnumerator Land()
    {
        Play(giftData_.IconAudioName);
        // Not waited for: the gift shrinks while it moves, both taking the same time.
        Frame.Scale(Small, Lands).Ease(Ease.InOutSine);
        yield return Frame.MoveThrough([ToUI.Object.GetComponentInChildren<SeatGift>(true)!.Place], Lands, curved: false).Ease(Ease.InOutSine);
        // Looked up only after landing, as the receiver may have left by then; in that case
        // nothing is recorded.
        if (GameController.Instance.Game?.GetPlayerById(ToPid) is { } receiver) receiver.LastRecievedGift = giftData_.GiftId;
        DestroyTheGift();
    }

    public void DestroyTheGift()
    {
        StopAllRoutines();
        State = GiftState.DESTROYED;
        Gifts.DestroyGift(ToPid, this);
    }

    /// <summary>The way of a gift along the edge of the board: nobody loses sight of the pawns.</summary>
    private Vector2[] Way(Vector2 from, Vector2 to)
    {
        const float inside = 16;
        var board = Table.boardComponent.Frame.WorldBounds;
        // The start lies above or below the board, whose middle is taken as 0. On a board from
        // -300 to 300, a gift from (-100, 400) to (200, -400) goes by x = -284: to (-284, 400),
        // (-284, -400), then the target.
        if (Math.Abs(from.X) < board.Right)
        {
            if (Math.Sign(from.Y) == Math.Sign(to.Y)) return [to];
            var x = from.X < 0 ? board.X + inside : board.Right - inside;
            return [new(x, from.Y), new(x, to.Y), to];
        }
        if (Math.Sign(from.X) == Math.Sign(to.X)) return [to];
        // The same with the axes swapped, for a start beside the board: the gift crosses along the
        // lower or upper edge.
        var y = from.Y < 0 ? board.Y + inside : board.Top - inside;
        return [new(from.X, y), new(to.X, y), to];
    }

    private void LeaveSpark()
    {
        // Hangs on the canvas and not on the gift, so it stays where it was left while the gift
        // flies on.
        var spark = Views.Create<Shape>("Board/GiftSpark", Table.WorldCanvas);
        spark.Object.MoveToBack();
        spark.Frame.Position = Frame.Position;
        spark.Frame.Scale(0, .5f).OnComplete(() => spark.Object.Destroy()).CompleteWhenStopped();
    }
}
