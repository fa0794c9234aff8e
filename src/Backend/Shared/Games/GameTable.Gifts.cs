namespace Duzu.Backend.Games;

// What people give each other at the table.
public sealed partial class GameTable
{
    /// <summary>Milliseconds within which a second gift is a double tap.</summary>
    private const long GiftPause = 500;
    private readonly Dictionary<string, string> lastGifts_ = [];

    /// <summary>The prices of gifts, as everybody who comes to the table is told them.</summary>
    internal Dictionary<string, ItemPrice> GiftPrices { get; }

    /// <summary>The gift beside the player's picture; empty for none.</summary>
    internal string LastGiftOf(LocalGamePlayer player) => lastGifts_.GetValueOrDefault(player.Pid, "");

    /// <summary>Gives a gift.</summary>
    /// <param name="toPid">The player who gets it, unless everybody does.</param>
    private void Give(Guest from, string gift, string toPid, bool toAll)
    {
        var now = thread_.MillisecondsNow;
        if (!room_.IsActive() || from.Seat.Index < 0 || now - from.LastGift < GiftPause || !GiftPrices.TryGetValue(gift, out var price)) return;
        var (meant, deaf) = (new List<LocalGamePlayer>(), server_.Talk.DeafTo(from.Player.Pid));
        foreach (var player in room_.State.SeatedPlayers)
            if (player != from.Seat && (toAll || player.Pid == toPid)) meant.Add(player);
        var receivers = meant.FindAll(player => !deaf.Contains(player.Pid));
        if (meant.Count == 0 || receivers.Count > 0 && !server_.Gifts.Pay(from.Player.Pid, gift, price, receivers.Count)) return;
        from.LastGift = now;
        from.Player = server_.Players.Find(from.Player.Pid)!;
        foreach (var player in receivers) lastGifts_[player.Pid] = gift;
        // Who is muted sees their gift arrive, for nothing, and isn't told.
        messenger_.SendGift(from.Seat, from.Player, gift, toAll ? "" : toPid, isSeen: receivers.Count > 0);
    }
}
