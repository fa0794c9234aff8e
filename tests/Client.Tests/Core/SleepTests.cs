/*
 * Plays through what happens when a device sleeps, wakes or loses its player to another device,
 * with a real backend behind a simulated stage. OtherDevice joins the router over a plain socket
 * as the same player, and its flags tell whether it was let in or turned out. Most tests note
 * ReloadCount beforehand and compare it later to see whether a new session began. Await is used
 * for what must happen, and fixed loops for what must not.
 */
using System.Net.Sockets;
using System.Text;
using Duzu.Backend;
using static Duzu.PacketConstants;

namespace Duzu.Tests;

public sealed class SleepTests : OnlineLobby
{
    /// <summary>The same player's game on another machine.</summary>
    private sealed class OtherDevice : IDisposable
    {
        private readonly TcpClient line_;
        /// <summary>
        /// Written by the listening task alone and read by the test's thread, hence volatile; with
        /// a single writer the += needs no lock.
        /// </summary>
        private volatile string heard_ = "";

        public OtherDevice(Uri server, string receipt)
        {
            line_ = new(server.Host, server.Port);
            Say(RouterText.Of(new WsRouterMessage<JoinRouterPacketParams>(ROUTER_SERVICE.ROUTER, ROUTER_URI.JOIN, 0, Player.Pid, new() { DU = "other" })
            {
                AT = receipt,
            }));
            // Listening starts only after the join has been sent, so the two never write to the
            // line at the same time.
            _ = Task.Run(Listen);
        }

        private void Say(string text) => line_.GetStream().Write(Encoding.ASCII.GetBytes(text + RouterText.EndMessageCode));

        private void Listen()
        {
            var buffer = new byte[4096];
            try
            {
                // Each piece that arrives is stored first and then answered with a heartbeat,
                // which keeps the connection alive. A read of 0 bytes means that the server has
                // closed the line and ends the loop.
                for (int read; (read = line_.GetStream().Read(buffer)) > 0; Say(RouterText.HEART_BEAT)) heard_ += Encoding.ASCII.GetString(buffer, 0, read);
            }
            catch (Exception exception) when (exception is IOException or ObjectDisposedException) { }
        }

        /// <summary>
        /// The quotation marks make sure that a whole JSON string is matched and not the beginning
        /// of a longer one.
        /// </summary>
        public bool HasJoined => heard_.Contains($"\"{ROUTER_URI.JOIN_ACK}\"", StringComparison.Ordinal);
        public bool HasEnded => heard_.Contains($"\"{ROUTER_URI.REJECT_CONNECTION}\"", StringComparison.Ordinal);
        public void Dispose() => line_.Dispose();
    }

    /// <summary>
    /// The receipt is issued for this device's own player, which is what makes the two rivals for
    /// one connection.
    /// </summary>
    private OtherDevice PlayElsewhere() => new(new(backend.Address), Service<Receipts>().Issue(Player.Pid));

    [Fact]
    public void A_laptop_that_wakes_by_itself_leaves_the_player_their_game_on_another_device()
    {
        Await(RouterController.Instance.IsConnected);
        stage.WakeUp(4 * 3600);
        RestartBackend();
        using var other = PlayElsewhere();
        Await(() => other.HasJoined);
        stage.Advance(30);
        stage.WakeUp(300);
        // Gives a wrong reconnection the chance to show itself: 100 rounds make 20 s of stage time
        // for the client's timers, and the sleeps leave the sockets real time to work.
        for (var i = 0; i < 100; i++)
        {
            stage.Advance(.2);
            Thread.Sleep(5);
        }
        Assert.False(other.HasEnded || RouterController.Instance.IsConnected());

        var sessions = ApplicationController.Instance.ReloadCount;
        // Now the player is back in person, not just the machine. That takes the connection from
        // the other device and starts exactly one new session, even after 0 seconds away.
        ComeBackAfter(0);
        Await(() => other.HasEnded);
        Await(() => InLobby && RouterController.Instance.IsConnected());
        Assert.Equal(sessions + 1, ApplicationController.Instance.ReloadCount);
    }

    [Fact]
    public void Who_comes_back_after_a_while_to_the_device_they_left_plays_on_there()
    {
        Await(RouterController.Instance.IsConnected);
        using var other = PlayElsewhere();
        // This text tells that the other device has taken over; only then does the player leave
        // and come back.
        Await(() => play.Texts.Contains(LanguageManager.Instance.GetText("DISCONNECTED_BODY")));
        stage.Advance(1);
        var sessions = ApplicationController.Instance.ReloadCount;
        ComeBackAfter(ApplicationController.AppReloadDuration);
        Await(() => other.HasEnded);
        Await(() => InLobby && RouterController.Instance.IsConnected());
        Assert.Equal(sessions + 1, ApplicationController.Instance.ReloadCount);
    }

    [Fact]
    public void No_table_is_found_any_more_for_who_plays_on_another_device_by_then()
    {
        Await(RouterController.Instance.IsConnected);
        var link = stage.Scenes.FindComponents<GameConnectionHandler>(false).Single();
        var dial = link.Dial;
        // Sends the connection to a freshly taken port instead of the game server, so that joining
        // the room cannot finish and is still going on when the other device takes over.
        link.Dial = _ => dial($"ws://127.0.0.1:{Ports.Take()}");
        GameController.Instance.TryRoomJoin(RuleType.CLASSIC, GameType.TYPE_1v1, 100, ConstantsDuzu.GameColorOrder[0]);
        Await(GameController.Instance.IsJoiningRoom);
        using var other = PlayElsewhere();
        Await(() => play.Texts.Contains(LanguageManager.Instance.GetText("DISCONNECTED_BODY")));
        // With the real connection back in place, a further attempt would reach the server and
        // could seat the player. That makes the missing table below proof that the client has
        // given up.
        link.Dial = dial;
        for (var i = 0; i < 100; i++)
        {
            stage.Advance(.1);
            Thread.Sleep(5);
        }
        Assert.Null(Service<GameServer>().FindTableOf(Player.Pid));
        Assert.Contains(LanguageManager.Instance.GetText("DISCONNECTED_BODY"), play.Texts);
    }

    [Fact]
    public void A_game_that_only_this_device_knows_outlives_a_night_and_the_session_begins_anew_behind_it()
    {
        GameController.Instance.TryLocalRoomJoin(RuleType.CLASSIC, GameType.TYPE_1v1, 1, 1, ConstantsDuzu.GameColorOrder[0]);
        Await(() => SceneController.Instance.IsInGame() && GameController.Instance.IsActive());
        var (game, sessions) = (GameController.Instance.Game, ApplicationController.Instance.ReloadCount);
        ComeBackAfter(8 * 3600);
        stage.Advance(5);
        // The same game object and an unchanged count show that the reload is held back while the
        // local game runs. Leaving the game lets it happen.
        Assert.Same(game, GameController.Instance.Game);
        Assert.Equal(sessions, ApplicationController.Instance.ReloadCount);
        GameController.Instance.ManualUserLeaveGame();
        Await(() => ApplicationController.Instance.ReloadCount > sessions);
        Await(() => InLobby);
    }

    [Fact]
    public void A_loan_that_ends_meanwhile_goes_back_and_nobody_reads_that_it_is_theirs()
    {
        // The loan lasts 600,000 ms, which is 600 s. After the first 300 s and 2 more it still
        // runs; the second 300 s take it past its end.
        RentItemController.Instance.UpdateRentInventory(new() { ["dice"] = new() { ["16"] = 600_000 } });
        InventoryController.Instance.RearrangeOrders();
        bool IsLent() => InventoryController.Instance.GetInventoryCardInfo(InventoryCardType.DICE, "16")!.state == InventoryCardState.RENTED;
        var popup = PopupController.Instance.CreateAndGetPopup(POPUPS.RENT_ITEM_CONGO_POPUP)!;
        popup.GetComponent<RentItemCongoPopup>()!.Init("dice", "16", isFreeItem: false);
        // The popup has to be open beforehand, so that its closing together with the loan can be
        // seen.
        PopupController.Instance.ShowPopup(popup);
        ComeBackAfter(300);
        stage.Advance(2);
        Assert.True(IsLent() && IsShown(POPUPS.RENT_ITEM_CONGO_POPUP));
        ComeBackAfter(300);
        stage.Advance(2);
        Assert.False(IsLent() || IsShown(POPUPS.RENT_ITEM_CONGO_POPUP));
    }

    [Fact]
    public void What_begins_while_the_lobby_stays_open_is_seen_then()
    {
        var sessions = ApplicationController.Instance.ReloadCount;

        void Wait(double hours)
        {
            // An answer that is on its way would tell the time left by the other side's old clock.
            stage.Advance(6);
            Await(AllIsAnswered);
            // The server's clock and the stage move on by the same span, so both sides agree on
            // the time. The stage does it in a single frame.
            ServerTime.Ahead += TimeSpan.FromHours(hours);
            stage.Step(hours * 3600);
        }
        // Cash is on sale on Wednesdays; the first pack is more on any day.
        bool IsSale() => StoreController.GetHighestOfferPackResponse(StoreController.Instance.Cash) is { salePercent: > 50 };
        Wait(7.5);
        Assert.False(IsSale());
        // The sale begins within these 5 hours: 7.5 hours after the start there is none, 12.5
        // hours after it there is.
        Wait(5);
        Await(IsSale);
        // The next week's bundle, of which nobody was told when the player came.
        Wait(50);
        Await(() => BundleController.Instance.At(BundleShelf.Place).Any(pack => pack.BundleId == "bundle_seaside"));
        // Both the sale and the bundle arrived within the running session, without a reload.
        Assert.Equal(sessions, ApplicationController.Instance.ReloadCount);
    }
}
