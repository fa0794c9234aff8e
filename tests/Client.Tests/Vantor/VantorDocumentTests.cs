/*
 * Plays recorded router messages to the library and checks the state, questions and reminders that
 * follow. Follow builds a fresh library around a Listener, opens a session, delivers one message
 * and returns the Listener with the reminders it caught. The Listener stands between library and
 * game: it records packets and queued reminders, and passes the other services through from the
 * real bridge. Several tests change the recorded message before it is delivered, to put an event's
 * end or a reminder's time where they need it.
 */
using Vantor;
using Vantor.ExposedInterface;

namespace Duzu.Tests;

/// <summary>The library and what its service says of several events, as documented.</summary>
public sealed class VantorDocumentTests() : ClientWorld(Documents.Now)
{
    /// <summary>
    /// Looked up at each use, because the tests reset the instance and a stored reference would
    /// point to the one before.
    /// </summary>
    private static VantorController Library => VantorController.Instance;
    private static BaseEventController Album => Library.GetFeatureHandler<BaseEventController>(FEATURE_URI.Album)!;

    [Fact]
    public void The_service_tells_which_events_there_are_and_what_waits()
    {
        var game = new Listener();
        VantorSharedData.ResetInstance();
        VantorController.ResetInstance();
        Library.Init(game);
        Library.InitializeSession("70415523", 55273, "Meera");
        var told = Documents.Read("Vantor/router.json")["from server"].ToArray();
        Library.OnRouterMessageReceived(told[0]);

        Assert.Equal((true, false, 120L, 45L, "50988431"),
            (Library.IsUserEligibleForFeature("MPM"), Library.IsUserEligibleForFeature("MGT"), Library.PlayerMeta.Economy.blueOrbs.free,
                Library.PlayerMeta.Economy.goldOrbs.free, Library.PlayerMeta.RefereeId));
        // A part such as "cabin" goes between the event's name and its season: mistalbum, cabin
        // and 3 give mistalbum-cabin_3.
        Assert.Equal(("mistalbum_3", "mistalbum-cabin_3", true, 5 * 86400L),
            (Album.GetIdWithSeason(), Album.GetIdWithSeason("cabin"), Album.IsFeatureActive, Album.SecondsLeft));
        // Some have told all of it with that, or have nothing to tell.
        Assert.Equal(["MMC", "MRC", "MPM"], game.Asked);
        // What a newer server says besides changes nothing.
        Library.OnRouterMessageReceived(JSONNode.Parse("""{ "HD": "VTR", "UR": "NEW", "FUR": "MAC", "PY": {} }"""));
        // Of the season before; what a page has ready belongs to the present one.
        Assert.Equal(["mistalbum_2"], Album.Uncollected);
        Assert.Equal(17, Album.GetFeatureMinorVersions()["mistalbum"].VI);
    }

    [Theory, InlineData(true, 50_400), InlineData(false, 64_800)]
    public void Reminders_come_when_the_event_says_so_and_remember_when_it_was_last_open(bool hasBeenOpen, int untilTokens)
    {
        if (hasBeenOpen)
        {
            // Both entries must be there before Follow starts the session. With them the reminder
            // about tokens comes after 14 hours (50,400 seconds) instead of 18 (64,800), while the
            // other three keep their times.
            DuzuCacheReaderWriter.Instance.SaveStringToCache("VTR_LN_EVENT_OPEN_MPM_snowpuzzle_eo_70415523", "1798106400");
            DuzuCacheReaderWriter.Instance.SaveStringListToCache("VTR_LN_CAP_MPM_eo_70415523", ["1798027200", "1798171200"]);
        }
        var reminders = Follow(Documents.Read("Puzzle/router.json")["from server"].First());

        Assert.Equal((43_200, 518_400, untilTokens, 86_400),
            (reminders.Until("event_progress"), reminders.Until("event_end"), reminders.Until("tokens_sitting"), reminders.Until("puzzles_left")));
        Assert.Equal(("38", "2"),
            (reminders.Queued["MPM_tokens_sitting_reminder"].MessageArgMap!["X"], reminders.Queued["MPM_puzzles_left_reminder"].MessageArgMap!["X"]));
    }

    [Fact]
    public void Nobody_hears_in_the_morning_of_what_has_ended_by_night()
    {
        var (now, told) = (Documents.Now.ToLocalTime(), Documents.Read("Puzzle/router.json")["from server"].First());
        // Seconds until three o'clock in the coming night, local time, as 27 hours after midnight
        // is 3:00 of the next day. At 10:00 this gives 17 hours, or 61,200 seconds.
        var untilNight = (long)(now.Date.AddHours(27) - now).TotalSeconds;
        var puzzle = told["PY"]["EVI"]["snowpuzzle"];
        puzzle["EC"]["clientMeta"]["ln"][0]["interval"] = untilNight;
        // While the event goes on for long enough, the trigger keeps its time in the night.
        Assert.Equal(untilNight, Follow(told).Until("event_progress"));
        // Now the event ends at four, an hour after the reminder is due. If it were put off until
        // morning it would come too late, so it must be queued without any time ahead, which Until
        // reads as 0.
        puzzle["PE"]["EX"] = new DateTimeOffset(Documents.Now).ToUnixTimeSeconds() + untilNight + 3600;
        Assert.Equal(0, Follow(told).Until("event_progress"));
    }

    /// <summary>A day before the end may be in the night.</summary>
    [Theory, InlineData(33), InlineData(43)]
    public void The_last_reminder_of_an_album_says_how_long_it_is_still_open_when_it_comes(int endsInHours)
    {
        var told = Documents.Read("Album/router.json")["from server"].First();
        var (album, now) = (told["PY"]["FURD"]["MAC"]["EVI"]["winteralbum"], new DateTimeOffset(Documents.Now).ToUnixTimeSeconds());
        // The start is put five days before the end and the offset is four days, so the reminder
        // falls a day before the end. With 33 hours left that is in 9 hours, with 43 it is in 19,
        // and the hour of the day decides whether it has to wait.
        var end = now + endsInHours * 3600;
        (album["PE"]["STA"], album["PE"]["EX"]) = (end - 5 * 86_400, end);
        album["EC"]["clientMeta"]["ln"][1]["offset"] = 4 * 86_400;
        var reminder = Follow(told).Queued["MAC_event_end_reminder"];
        // UntilPolite takes seconds and gives milliseconds. The hours in the text must count from
        // this moment, not from the trigger: a reminder put off by 4 hours says 20 instead of 24.
        var comes = now + _TWSDK.NotificationHelper.UntilPolite(reminder.TriggerMs / 1000) / 1000;
        Assert.Equal($"{Math.Round((end - comes) / 3600.0)}", reminder.MessageArgMap!["X"]);
    }

    /// <summary>
    /// Nothing is waited for if no feature is named, or if the named album has its entry in FURD,
    /// even a bare 0. An album that is named without an entry holds the callback back.
    /// </summary>
    [Theory]
    [InlineData("""{ "FURS": [] }""", true)]
    [InlineData("""{ "FURS": ["MAC"], "FURD": { "MAC": 0 } }""", true)]
    [InlineData("""{ "FURS": ["MAC"] }""", false)]
    public void What_ended_events_have_left_waits_only_for_an_album_that_is_there(string told, bool isShown)
    {
        Follow(JSONNode.Parse($$"""{ "HD": "VTR", "UR": "SCA", "FUR": "VTR", "PY": {{told}} }"""));
        var wasShown = false;
        // The callback must run within this call when the dependencies are met, as the flag is
        // read right after it.
        Library.RegisterDynamicEvent("left", Library.GetVantorFeatureDependenciesForRewards(), () => wasShown = true);
        Assert.Equal(isShown, wasShown);
    }

    /// <summary>
    /// The order matters: the reset comes first so that no earlier event is left, then the bridge
    /// and the session, and only then the message that needs both.
    /// </summary>
    private static Listener Follow(JSONNode told)
    {
        var reminders = new Listener();
        VantorSharedData.ResetInstance();
        VantorController.ResetInstance();
        Library.Init(reminders);
        Library.InitializeSession("70415523", 55273, "Meera");
        Library.OnRouterMessageReceived(told);
        return reminders;
    }

    /// <summary>The game, with an ear for what the library asks of its service and tells players who are away.</summary>
    private sealed class Listener : IVantorBridge, ICleverTapController, IRouterController
    {
        private readonly TKVantorBridge game_ = new();

        /// <summary>The reminders that were queued, by name: the last one of each name counts.</summary>
        public Dictionary<string, EventLNPayload> Queued { get; } = [];
        /// <summary>
        /// In whole seconds, for reminders of MPM only. A reminder that was not queued throws here,
        /// so a 0 means it was queued with less than a second to go.
        /// </summary>
        public int Until(string name) => (int)(Queued[$"MPM_{name}_reminder"].TriggerMs / 1000);

        /// <summary>The addresses of the features that were asked.</summary>
        public List<string> Asked { get; } = [];
        /// <summary>
        /// Records the feature and sends nothing. The cast demands the library's own message type,
        /// and any other fails the test.
        /// </summary>
        public void SendPacket<T>(WsRouterMessage<T> msg) => Asked.Add(((VantorWsRouterMessage<T>)msg).FUR);

        public void QueueLN(EventLNPayload payload) => Queued[payload.NotificationName] = payload;
        public void SendServerClevertapEventToFriends(string eventName, Dictionary<string, string> meta) { }

        /// <summary>
        /// The Listener hands out itself for the two controllers it listens to; the others come
        /// from the real bridge.
        /// </summary>
        public ICleverTapController CleverTapController => this;
        public INetworkController NetworkController => game_.NetworkController;
        public IRouterController RouterController => this;
        public ICacheHelper CacheHelper => game_.CacheHelper;
        public IPopupController PopupController => game_.PopupController;
        public IStatsController StatsController => game_.StatsController;
        public IAssetBundleRequestController AssetBundleRequestController => game_.AssetBundleRequestController;
        public ILanguageManager LanguageManager => game_.LanguageManager;
        public IInGameCurrencyPurchaseHandler InGameCurrencyPurchaseHandler => game_.InGameCurrencyPurchaseHandler;
    }
}
