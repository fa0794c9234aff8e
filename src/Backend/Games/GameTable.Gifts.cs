namespace Duzu.Backend.Games;

// What people give each other at the table.
public sealed partial class GameTable
{
    /// <summary>A second one within this time is a double tap.</summary>
    private const long GiftPause = 500;
    private readonly Dictionary<string, string> lastGifts_ = [];

    /// <summary>What stands beside the player's picture; empty for nothing.</summary>
    internal string LastGiftOf(LocalGamePlayer player) => lastGifts_.GetValueOrDefault(player.Pid, "");

    /// <param name="toPid">Whom it's for, unless everybody gets one.</param>
    private void Give(Guest from, string gift, string toPid, bool toAll)
    {
        var now = thread_.MillisecondsNow;
        if (!room_.IsActive() || from.Seat.Index < 0 || now - from.LastGift < GiftPause || !Settings.Gifts.TryGetValue(gift, out var price)) return;
        var (receivers, deaf) = (new List<LocalGamePlayer>(), server_.Talk.DeafTo(from.Player.Pid));
        foreach (var player in room_.State.SeatedPlayers)
            if (player != from.Seat && (toAll || player.Pid == toPid) && !deaf.Contains(player.Pid)) receivers.Add(player);
        if (receivers.Count == 0 || !server_.Gifts.Pay(from.Player.Pid, gift, price, receivers.Count)) return;
        from.LastGift = now;
        from.Player = server_.Players.Find(from.Player.Pid)!;
        foreach (var player in receivers) lastGifts_[player.Pid] = gift;
        messenger_.SendGift(from.Seat, from.Player, gift, toAll ? "" : toPid);
    }
}
