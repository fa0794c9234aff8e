using System.Net.WebSockets;

/// <summary>Somebody who leaves a friend's table for another one, and comes to the friend's in a second window at the same moment.</summary>
public sealed class TablesHopper(Func<string> address)
{
    public int Hops { get; private set; }
    /// <summary>Hops that ended with a seat at both tables.</summary>
    public int Doubles { get; private set; }

    public async Task Run(CancellationToken end)
    {
        while (!end.IsCancellationRequested)
        {
            try { await Hop(); }
            // The back end may be dead at the moment.
            catch (Exception exception) when (exception is HttpRequestException or WebSocketException or IOException)
            {
                await Task.Delay(50, CancellationToken.None);
            }
        }
    }

    private async Task Hop()
    {
        var friend = await TablesPlayer.Enter(address());
        var first = await TablesPlayer.Enter(address());
        var second = await TablesPlayer.Enter(address(), first);
        try
        {
            friend.Client.OpenPrivateTable(RuleType.CLASSIC, GameType.TYPE_4p, TablesFuzz.Bet);
            if (!await Becomes(() => friend.Client.Game != null)) return;
            var room = friend.Client.Game!.RoomId;
            void Join(TablesPlayer window) => window.Client.Join(RuleType.CLASSIC, GameType.TYPE_PRIVATE, TablesFuzz.Bet, room);
            Join(first);
            if (!await Becomes(() => first.Client.Game != null)) return;
            await Task.WhenAll(Task.Run(() =>
            {
                first.Client.Leave();
                first.Client.OpenPrivateTable(RuleType.CLASSIC, GameType.TYPE_4p, TablesFuzz.Bet);
            }, CancellationToken.None), Task.Run(() => Join(second), CancellationToken.None));
            Hops++;
            // What is still on its way passes; a second seat stays.
            for (var asked = 0; asked < 3; asked++)
            {
                await Task.Delay(100, CancellationToken.None);
                first.Seat = second.Seat = null;
                foreach (var window in new[] { first, second }) window.Client.Say(new ReinitializePacket());
                if (!await Becomes(() => first.Seat != null && second.Seat != null) || first.Seat == second.Seat) return;
            }
            Doubles++;
        }
        finally
        {
            foreach (var window in new[] { friend, first, second }) window.Cut();
        }
    }

    private static async Task<bool> Becomes(Func<bool> condition)
    {
        for (var tries = 0; tries < 20; tries++)
        {
            if (condition()) return true;
            await Task.Delay(10);
        }
        return false;
    }
}
