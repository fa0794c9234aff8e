/*
 * Shows a paid gift flying from its giver to each receiver, and keeps the last one on the
 * receiver's picture. Receive checks the server's packet, takes over the giver's balances and
 * starts one Fly routine per receiver. Fly queues on the receiver's SeatGift through NextAt, plays
 * the flight, and cuts short the gift before it through Playing. If the gift stays, Fly writes
 * LastRecievedGift, which SeatGift compares every frame with what it shows.
 */
using System.Collections;
using System.Numerics;

namespace Duzu;

// What the player was given last in this match: a gift's id, or nothing.
public partial class GamePlayer
{
    /// <summary>
    /// Fly writes it only once a gift that stays has landed, so a thrown one leaves the earlier
    /// gift in place.
    /// </summary>
    public string LastRecievedGift { get; set; } = "";
}

/// <summary>Lets gifts fly from seat to seat when the server says that they are paid.</summary>
public sealed class TableGifts : Component
{
    /// <summary>
    /// Times are in seconds; Small is a scale, about 0.37. Between is shorter than Plays, so gifts
    /// in a row cut each other's animation short.
    /// </summary>
    private const float Rises = .25f, Flies = .7f, Plays = 1, Lands = .4f, Small = 56f / 150, Between = .5f;

    private ComponentHolder holder_ = null!;

    protected override void OnCreated()
    {
        holder_ = Object.GetComponentInParent<ComponentHolder>()!;
        var shelf = Object.GetComponentInChildren<GiftPopup>(true)!;
        foreach (var seat in holder_.PlayerController.playerComponents_) Views.Create<SeatGift>("Board/SeatGift", seat.Object).Shelf = shelf;
    }

    protected override void OnEnabled() => GameController.Instance.Handle<RoomPlayerGiftPacket>(Receive);

    private void Receive(RoomPlayerGiftPacket packet)
    {
        if (!this.Exists() || GameController.Instance.Game is not { } game || packet.RoomId != game.RoomId || game.GetPlayerById(packet.FromUserId) is not { } from) return;
        (from.Coins, from.Cash) = (packet.CashInGame, packet.Gems);
        // The balances are taken over before the checks below, so they change even when the gift
        // itself isn't shown.
        if (from.Index == game.MyIndex) holder_.InGameHudComponent.RefreshValues();
        if (AbuseController.Instance.IsMuted(from.Pid) || !ConfigurationController.Instance.GiftConfiguration.GiftList.ContainsKey(packet.GiftId)) return;
        // An empty ToUserId means everybody seated but the giver: with four at the table, up to
        // three routines start.
        foreach (var to in game.SeatedPlayers.Where(player => player != from && (packet.ToUserId.Length == 0 || player.Pid == packet.ToUserId)))
            if (holder_.PlayerController.GetPlayerComponent(from.Index) is { } giver && holder_.PlayerController.GetPlayerComponent(to.Index) is { } receiver)
                StartRoutine(Fly(packet.GiftId, giver, receiver, to));
    }

    private IEnumerator Fly(string id, PlayerComponent from, PlayerComponent to, GamePlayer receiver)
    {
        var seat = to.Object.GetComponentInChildren<SeatGift>(true)!;
        // Several for one player come one after the other.
        var start = Math.Max(Clock.Time, seat.NextAt);
        // Books the slot before waiting, so that the next routine sees it. Three gifts at time 10
        // for a free seat start at 10, 10.5 and 11, and NextAt ends at 11.5.
        seat.NextAt = start + Between;
        yield return Wait.Until(() => Clock.Time >= start);
        // One that came later than the game may be known to the giver alone.
        if (receiver.IsPlayerLeave() || ConfigurationController.Instance.GiftConfiguration.GiftList.GetValueOrDefault(id) is not { } record) yield break;
        var gift = Views.Create<Animator>("Board/FlyingGift", holder_.WorldCanvas);
        ItemArt.Show(gift.Object.FindDeep("Thing")!.GetComponent<Picture>()!, "gift", id);
        var frame = gift.Frame;
        (frame.Position, frame.Scale) = (from.ProfilePicComponent.Frame.Position, new(.2f));
        SoundManager.Instance.PlaySound("Sounds/" + record.SecondAudioName, SOUNDPOOL.GIFT);
        yield return frame.Scale(1, Rises).Ease(Ease.OutBack);
        var flight = frame.MoveThrough(Way(frame.Position, to.ProfilePicComponent.Frame.Position), Flies, curved: false).Ease(Ease.InOutSine);
        while (!flight.IsDone)
        {
            LeaveSpark(frame.Position);
            yield return Wait.Seconds(.04f);
        }
        SoundManager.Instance.PlaySound("Sounds/" + record.ThirdAudioName, SOUNDPOOL.GIFT);
        gift.Play(record.ThirdAnimationName);
        var bits = gift.Object.GetComponentInChildren<ParticleEmitter>()!;
        bits.Arts = [ItemArt.Picture("gift", id)];
        bits.Burst();
        // The next one takes its place.
        var end = Clock.Time + Plays;
        // Ends the wait below in the routine whose gift was here. Gifts that set out at 10 and
        // 10.5 arrive about 0.95 seconds later, so the first plays from 10.95 to 11.45 instead of
        // 11.95.
        seat.Playing = gift;
        yield return Wait.Until(() => Clock.Time >= end || seat.Playing != gift);
        if (record.StayInGift)
        {
            // Not waited for: it takes as long as the move on the next line.
            frame.Scale(Small, Lands).Ease(Ease.InOutSine);
            yield return frame.MoveThrough([seat.Place], Lands, curved: false).Ease(Ease.InOutSine);
            receiver.LastRecievedGift = id;
        }
        gift.Object.Destroy();
    }

    /// <summary>Along the edge of the board: nobody loses sight of the pawns.</summary>
    private Vector2[] Way(Vector2 from, Vector2 to)
    {
        const float inside = 16;
        // The comparisons below take the middle of the board as the origin, with Y growing
        // upwards.
        var board = holder_.boardComponent.Frame.WorldBounds;
        if (Math.Abs(from.X) < board.Right)
        {
            if (Math.Sign(from.Y) == Math.Sign(to.Y)) return [to];
            // The giver is above or below the board and the receiver opposite, so the gift goes
            // round by the side nearer to the giver. With a board from -300 to 300, the way from
            // (-200, -400) to (200, 400) leads through (-284, -400) and (-284, 400).
            var x = from.X < 0 ? board.X + inside : board.Right - inside;
            return [new(x, from.Y), new(x, to.Y), to];
        }
        if (Math.Sign(from.X) == Math.Sign(to.X)) return [to];
        // The same for a giver beside the board: the gift crosses along the lower edge if the
        // giver's Y is negative, otherwise along the upper one.
        var y = from.Y < 0 ? board.Y + inside : board.Top - inside;
        return [new(from.X, y), new(to.X, y), to];
    }

    private void LeaveSpark(Vector2 place)
    {
        var spark = Views.Create<Shape>("Board/GiftSpark", holder_.WorldCanvas);
        spark.Object.MoveToBack();
        spark.Frame.Position = place;
        spark.Frame.Scale(0, .5f).OnComplete(() => spark.Object.Destroy());
    }
}

/// <summary>On a player's picture: what was given last. Something new is given there, or on the player's card.</summary>
public sealed class SeatGift : Component
{
    [Bound] private Frame Box = null!;
    [Bound] private Picture Last = null!;

    private PlayerComponent seat_ = null!;
    private string shown_ = "";

    public GiftPopup? Shelf { get; set; }
    public Vector2 Place => Box.Position;
    /// <summary>When another gift may set out for this player.</summary>
    public double NextAt { get; set; }
    /// <summary>What is being marvelled at.</summary>
    public Animator? Playing { get; set; }

    protected override void OnCreated()
    {
        seat_ = Object.GetComponentInParent<PlayerComponent>()!;
        var fromMiddle = seat_.Frame.Width / 2 - 32;
        // A seat 200 wide puts the box 68 from its middle: to the right if anchored beyond 0.5,
        // otherwise to the left.
        Box.AnchoredPosition = new(seat_.Frame.AnchorMin.X > .5f ? fromMiddle : -fromMiddle, 74);
    }

    protected override void OnFrame()
    {
        var player = GameController.Instance.Game is { IsOfflineGame: false, IsGameOver: false } game && game.IsActive() ? game.GetPlayerByIndex(seat_.Index) : null;
        // What was thrown doesn't stay.
        var gift = player?.LastRecievedGift is { } last && ConfigurationController.Instance.GiftConfiguration.GiftList.GetValueOrDefault(last)?.StayInGift == true ? last : "";
        Box.Object.SetActive(gift.Length > 0);
        if (gift == shown_) return;
        // Remembered even when empty, so the same gift pops again after a gap; given twice in a
        // row it doesn't.
        shown_ = gift;
        if (gift.Length == 0) return;
        ItemArt.Show(Last, "gift", gift);
        Box.PunchScale(new(.3f), .4f);
    }

    public void ShowGiftPopup()
    {
        var games = GameController.Instance;
        if (DuzuCache.GiftEnabled && seat_.Index != games.MyIndex && games.Game?.GetPlayerByIndex(seat_.Index) is { } player) Shelf?.Open(player.Pid);
    }
}

public sealed class TableGiftsFeature : Feature
{
    public override IEnumerable<object> Rows => [giftButton_];

    /// <summary>For players at the same table.</summary>
    private static readonly ProfileButton giftButton_ = new()
    {
        Name = "gift", Order = 1, Token = _ => "GIFT_GIVE",
        IsThere = pid => DuzuCache.GiftEnabled && SceneController.Instance.isGameScene() && GameController.Instance.Game is { IsOfflineGame: false, IsGameOver: false } game && game.IsActive() && game.SeatedPlayers.Any(player => player.Pid == pid),
        Press = person =>
        {
            PopupController.Instance.HidePopup(POPUPS.PLAYER_PROFILE_POPUP);
            // The player or the table may be gone since the profile was opened; then the press
            // only closes the profile.
            if (GameController.Instance.Game?.GetPlayerById(person.pid) is { } player && ActionController.Instance.componentHolder_?.PlayerController.GetPlayerComponent(player.Index) is { } seat)
                seat.Object.GetComponentInChildren<SeatGift>(true)!.ShowGiftPopup();
        },
    };
}
