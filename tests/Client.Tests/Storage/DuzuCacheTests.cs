/*
 * Checks what DuzuCache keeps on the device: that values survive a restart or a crash, which
 * belong to a player and which to the device, and that secrets are encrypted. DuzuCache is static,
 * so Restart stands for a new process, and Restart(false) for one that follows a crash. Store
 * writes raw keys past the properties, to plant old or damaged values. Setting Pid switches the
 * player, and the values read afterwards are that player's.
 */
using System.Reflection;

namespace Duzu.Tests;

public sealed class DuzuCacheTests : ClientWorld
{
    /// <summary>What all players of a device have in common, beside versions of documents: how it is set, and who is signed in.</summary>
    private const string Shared = """
        MusicEnabled SfxEnabled NotificationEnabled Language CurrentTheme IsAppFirstLaunchAfterInstall Duid PushToken
        AccessToken Snid Snuid DamagedUserModel BlockAutoGuestLogin LastLoginProvider ProviderSignInTime LastInviteFriendFetch LastInviteFriendFetchPid LnInfo
        AttributionConversionData CrossPromoAttributionData UaType PacWinnerName ProfilePicDelTime LobbyButtonStateDate
        FbLoginEnabled LoginAccountExperimentVariant LoginAccountProviderOrder SnConnectReward CanShowLoginAdoptionIncentive IsLoginAdoptionCoinRewardCollected
        DevServerAddress IsFallbackServerActive IsSocketOver443Disabled IsSocketOver443DisabledRouter SocketOver443DisabledTime
        DomainErrorCount WsErrorCount Ws80ErrorCount
        """;

    /// <summary>Values of the player that each login tells anew.</summary>
    private const string ToldAtLogin = """
        blockRewarded blockInterstitial blockBannerAds blockOpenStats blockCountStats IsUserEligibleForInmobiAds BidFloorExperimentVariant BidFloorConfigKey
        PiggyEnabled GoldPassEventId QuestEventId
        """;

    private static DuzuCacheReaderWriter Store => DuzuCacheReaderWriter.Instance;

    /// <summary>Changes every value of the cache.</summary>
    private static Dictionary<PropertyInfo, object?> ChangeAll()
    {
        // An auto-property keeps its value in a hidden field named <Name>..., so the name between
        // the brackets tells which properties live in memory only. They cannot come back after a
        // restart and are left out.
        var memory = typeof(DuzuCache).GetFields(BindingFlags.Static | BindingFlags.NonPublic).Where(f => f.Name.StartsWith('<'))
            .Select(f => f.Name[1..f.Name.IndexOf('>')]).ToHashSet();
        var written = new Dictionary<PropertyInfo, object?>();
        foreach (var property in typeof(DuzuCache).GetProperties(BindingFlags.Static | BindingFlags.Public).Where(p => p.CanWrite && !memory.Contains(p.Name)))
        {
            // The type of the present value decides the new one, which has to differ from it: 0
            // becomes 7, for example. Texts hold an accent, a bar, a comma and a quote, to catch
            // separators that are not escaped. Pid becomes "p1", so that the values set after it
            // stay with the same player. LastSnSessionTime gets midnight while the other dates get
            // five o'clock.
            object? value = property.GetValue(null) switch
            {
                bool flag => !flag,
                int number => number + 7,
                long number => number + 7,
                float number => number + 2.5f,
                string => property.Name == "Pid" ? "p1" : property.Name + " é|,\"",
                Languages => Languages.URDU,
                DateTime => new DateTime(2026, 3, 4, property.Name == "LastSnSessionTime" ? 0 : 5, 0, 0, DateTimeKind.Utc),
                _ => null,
            };
            // Leaves out types without a rule above and properties that are null now. The fee
            // popup's property is left out as well, because setting it records a showing and does
            // not simply store the value.
            if (value == null || property.Name == nameof(DuzuCache.CanShowMandatoryRakePopUp)) continue;
            property.SetValue(null, value);
            written[property] = value;
        }
        return written;
    }

    [Fact]
    public void Every_value_comes_back_after_a_restart_as_what_it_was()
    {
        DuzuCache.Init();
        DuzuCache.Pid = "p1";
        var written = ChangeAll();
        // Assert.All is content with an empty list, so this makes sure that the search by
        // reflection has found the properties.
        Assert.True(written.Count > 50, $"{written.Count}");
        Restart();
        // The name stands on both sides so that a failure tells which property it was.
        Assert.All(written, value => Assert.Equal((value.Key.Name, value.Value), (value.Key.Name, value.Key.GetValue(null))));
    }

    [Fact]
    public void Whoever_plays_next_on_the_device_finds_their_own()
    {
        DuzuCache.Init();
        // As an earlier version has left it.
        Store.SaveIntToCache("tw:t:botGamesPlayed", 2);
        DuzuCache.Pid = "p1";
        // A value from before players were kept apart goes to the first player who signs in; p2
        // below starts at 0.
        Assert.Equal(2, DuzuCache.BotGamesPlayed);
        var written = ChangeAll();
        DuzuCache.Pid = "p2";
        Assert.Equal(0, DuzuCache.BotGamesPlayed);
        // What p2 reads just as p1 wrote it is common to the device. The versions of documents are
        // common too and are left out by name.
        var common = written.Where(value => Equals(value.Value, value.Key.GetValue(null))).Select(value => value.Key.Name)
            .Where(name => !name.Contains("Version")).ToHashSet();
        // Keeps the names found on one side only. A new property that is shared by mistake fails
        // the test, and so does a listed one that has become the player's own; a new shared
        // property has to be added to one of the two lists.
        common.SymmetricExceptWith($"{Shared} {ToldAtLogin}".Split((char[])[' ', '\n'], StringSplitOptions.RemoveEmptyEntries));
        Assert.True(common.Count == 0, string.Join(", ", common.Order()));
    }

    [Fact]
    public void What_an_earlier_version_kept_elsewhere_is_there_until_it_is_set_anew()
    {
        DuzuCache.Pid = "p1";
        Store.SaveBoolToCache("tw:t:shownProfileMetaHighlightp1", true);
        Store.SaveStringToCache("tw:t:promoshow_lftp1", """{"counts":{"two_dice":2}}""");
        // The old keys end in the player's id. A promotion that the old text does not name counts
        // as 0.
        Assert.Equal((true, 2, 0),
            (DuzuCache.ShownProfileMetaHighlight, DuzuCache.GetPromoCountLifeTime("two_dice"), DuzuCache.GetPromoCountLifeTime("reroll")));
        DuzuCache.ShownProfileMetaHighlight = false;
        DuzuCache.SetPromoCountLifeTime("two_dice", 3);
        // The old keys are still stored, so the new values have to win over them.
        Restart();
        Assert.Equal((false, 3), (DuzuCache.ShownProfileMetaHighlight, DuzuCache.GetPromoCountLifeTime("two_dice")));
    }

    [Fact]
    public void No_secret_lies_readable_on_the_disk()
    {
        DuzuCache.SaveUserInfo("p1", 1, "sn", "tOkEn-123");
        DuzuCache.SaveUserModel("""{"pid":"p1","access_token":"tOkEn-123"}""");
        // Reading the token back after a restart proves that it was stored at all; without that
        // the search through the files would mean little.
        Restart();
        Assert.Equal("tOkEn-123", DuzuCache.AccessToken);
        Assert.Contains("tOkEn-123", DuzuCache.UserModel);
        TWLogger.Forget();
        // Looks through all files in all folders, the settings and logs included, for the token in
        // plain text.
        foreach (var file in Directory.GetFiles(AppFolder.Path, "*", SearchOption.AllDirectories))
            Assert.DoesNotContain("tOkEn-123", File.ReadAllText(file));
        if (!OperatingSystem.IsWindows()) Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(AppFolder.Inside("device.key")));

        // Another device's settings, or a token that an earlier version wrote.
        File.WriteAllBytes(AppFolder.Inside("device.key"), new byte[32]);
        Store.SaveStringToCache("tw:t:user_access_token", "plain");
        // A token that was stored unencrypted is returned as it stands.
        Assert.Equal("plain", DuzuCache.AccessToken);
    }

    [Fact]
    public void A_full_disk_keeps_nobody_from_signing_in()
    {
        // Nothing can be written there.
        Directory.CreateDirectory(AppFolder.Inside("device.key"));
        // With a directory in the place of the key file the key cannot be saved, yet the token has
        // to be usable in this session.
        DuzuCache.AccessToken = "first";
        Assert.Equal("first", DuzuCache.AccessToken);
        Directory.Delete(AppFolder.Inside("device.key"));
        // Writes the key that is still in memory, now that there is room. Without this the restart
        // would lose it and the stored token could not be read.
        Secrets.KeepKey();
        Restart();
        Assert.Equal("first", DuzuCache.AccessToken);
    }

    [Theory]
    [InlineData("device.key")]
    [InlineData("device.key.copy")]
    public void A_key_that_is_lost_or_damaged_comes_back_from_its_copy(string file)
    {
        // Encrypting first makes sure that the key and its copy exist before one of them is
        // harmed.
        var (secret, path) = (Secrets.Encrypt("tOkEn-123"), AppFolder.Inside(file));
        var damaged = File.ReadAllBytes(path);
        // Turns a single bit, so the file keeps its length and the damage can only be noticed by
        // its content.
        damaged[5] ^= 1;
        foreach (var harm in new Action[] { () => File.Delete(path), () => File.WriteAllBytes(path, damaged), () => File.WriteAllBytes(path, []) })
        {
            harm();
            // Drops the key from memory, so that Decrypt has to read the files again.
            Secrets.Forget();
            Assert.Equal("tOkEn-123", Secrets.Decrypt(secret));
            // Both files have to be whole and equal after each round, since the next harm relies
            // on the other file being good.
            Assert.Equal(File.ReadAllBytes(AppFolder.Inside("device.key")), File.ReadAllBytes(AppFolder.Inside("device.key.copy")));
        }
    }

    [Fact]
    public void A_key_that_another_program_holds_for_a_moment_is_not_replaced()
    {
        var (secret, text) = (Secrets.Encrypt("tOkEn-123"), (string?)"");
        // Without the copy the held file is the only source of the key, so the text can be read
        // only by waiting for it.
        File.Delete(AppFolder.Inside("device.key.copy"));
        Secrets.Forget();
        var reading = new Thread(() => text = Secrets.Decrypt(secret));
        // FileShare.None shuts out every other reader while the thread starts, and the file is let
        // go about 100 milliseconds later. A new key made in that time could not decrypt the text.
        using (new FileStream(AppFolder.Inside("device.key"), FileMode.Open, FileAccess.ReadWrite, FileShare.None))
        {
            reading.Start();
            Thread.Sleep(100);
        }
        reading.Join();
        Assert.Equal("tOkEn-123", text);
    }

    [Fact]
    public void Values_of_a_player_stay_with_the_player()
    {
        DuzuCache.Pid = "a";
        DuzuCache.MAxBetUiCount = 3;
        DuzuCache.Pid = "b";
        Assert.Equal(0, DuzuCache.MAxBetUiCount);
        DuzuCache.Pid = "a";
        Assert.Equal(3, DuzuCache.MAxBetUiCount);
    }

    [Fact]
    public void Rows_say_which_sets_are_stored()
    {
        DuzuCache.CurrentDiceConfigurationVersion.Value = PackedConfigurationVersions.DiceConfiguration;
        // The version packed with the game is not written, so a missing key means that no other
        // set is stored.
        Assert.False(DuzuCache.HasKey("duzu:current_dice_config_version"));
        DuzuCache.NewStoreConfigVersion = "3";
        // An empty version is ignored and does not erase the 3; the same goes for a negative visit
        // count below.
        DuzuCache.NewStoreConfigVersion = "";
        Assert.Equal("3", DuzuCache.NewStoreConfigVersion);
        DuzuCache.LobbyVisitCount = 4;
        DuzuCache.LobbyVisitCount = -1;
        Assert.Equal(4, DuzuCache.LobbyVisitCount);
        DuzuCache.PacWinnerName = null!;
        Assert.Equal("", DuzuCache.PacWinnerName);
    }

    [Fact]
    public void Damaged_values_read_as_their_defaults_and_the_game_starts()
    {
        foreach (var key in new[] { "tw:t:firstLoginOfDayNew", "tw:t:last_max_bet_shown", "duzu:pending_purchases" }) Store.SaveStringToCache(key, "{oops|");
        // A boolean is stored as a number; 2 is neither of its values and reads as false.
        Store.SaveIntToCache("tw:t:user_configuration_music_boolean", 2);
        Restart();
        Assert.True(DuzuCache.Inited);
        Assert.Equal((0L, default, false), (DuzuCache.FirstLoginOfDayNew, DuzuCache.LastMaxBetUiShown, DuzuCache.MusicEnabled));
        Assert.Empty(DuzuCache.PendingPurchase);
        // The unreadable purchases are put aside under a key of their own, so the text is not lost
        // when the list starts empty.
        Assert.Equal("{oops|", Store.GetStringFromCache("duzu:pending_purchases:damaged"));
    }

    /// <summary>
    /// An empty file, a file that holds only null and one that is cut off in the middle of a key.
    /// </summary>
    [Theory]
    [InlineData("")]
    [InlineData("null")]
    [InlineData("{\"tw:t:user_configuration_mus")]
    public void Every_setting_survives_a_damaged_file(string damaged)
    {
        DuzuCache.Init();
        var id = DuzuCache.Duid;
        DuzuCache.Language = Languages.BANGLA;
        DuzuCache.MusicEnabled = false;
        // Puts the settings on the disk before the file is damaged, because the restart that
        // follows writes nothing in an orderly way.
        StoredSettings.Current.Flush();
        File.WriteAllText(AppFolder.Inside("settings.json"), damaged);
        Restart(false);
        Assert.Equal((Languages.BANGLA, false, id), (DuzuCache.Language, DuzuCache.MusicEnabled, DuzuCache.Duid));
        // The damaged file is kept beside the new one, unchanged.
        Assert.Equal(damaged, File.ReadAllText(AppFolder.Inside("settings.json.damaged")));
        // The game was killed before it wrote them again.
        Restart(false);
        Assert.Equal(Languages.BANGLA, DuzuCache.Language);
        Restart();
        Assert.Equal(Languages.BANGLA, DuzuCache.Language);
    }

    [Fact]
    public void A_device_has_one_id_for_good()
    {
        DuzuCache.Init();
        var id = DuzuCache.Duid;
        Assert.True(Guid.TryParse(id, out _));
        Store.SaveStringToCache("tw:t:unique_device_id", "old");
        Restart();
        // An id found under the older key is used for statistics only and does not replace Duid.
        Assert.Equal((id, "old"), (DuzuCache.Duid, ApplicationController.UniqueDeviceIdForStats));
        ApplicationController.UniqueDeviceIdForStats = "";
    }

    [Fact]
    public void A_purchase_waits_until_the_server_has_it()
    {
        static PaymentWaitListObj Purchase(string key, int retries, params string[] items) => new()
        {
            Pid = "p", UniqueKey = key, RetryCount = retries, purchaseConfig = new() { pkg_id = "pack", price = [1.99] },
            BundleSelection = new() { SelectedItems = [.. items.Select(i => new CustomBundleSelectedItem { Type = "dice", ItemId = i })] },
        };
        DuzuCache.Init();
        DuzuCache.CachePaymentResponse(Purchase("k", 0));
        // The same unique key replaces the first entry, so one purchase with two retries and the
        // gold dice remains.
        DuzuCache.CachePaymentResponse(Purchase("k", 2, "gold"));
        // No orderly end: the game crashed.
        Restart(false);
        var purchase = Assert.Single(DuzuCache.PendingPurchase);
        Assert.Equal((2, "gold", 1.99), (purchase.RetryCount, purchase.BundleSelection!.SelectedItems![0].ItemId, purchase.purchaseConfig!.price[0]));
        // An update that finds nothing to change returns null and leaves the list as it is.
        Assert.Null(DuzuCache.UpdatePendingCustomBundleSelection("p", "pack", "b", new()));
        Assert.Null(DuzuCache.RemovePaymentCache("other", "other"));
        // The unique key alone is enough to find the purchase, even though the first argument does
        // not match.
        Assert.Same(purchase, DuzuCache.RemovePaymentCache("other", "k"));
        // The removal has to survive a crash as well, or the purchase would be handed in again.
        Restart(false);
        Assert.Empty(DuzuCache.PendingPurchase);
    }

    [Fact]
    public void The_fee_popup_comes_three_times_a_day_apart()
    {
        var shown = new List<int>();
        // Each step is twelve hours and one second. At hour 12 only 43,201 seconds have passed
        // since the showing, at hour 24 it is 86,402, just over a day. After the showing at 48 the
        // limit of three is reached, so 72 and 84 stay silent.
        for (var hour = 0; hour < 96; hour += 12, stage.Step(12 * 3600 + 1))
            if (DuzuCache.CanShowMandatoryRakePopUp)
            {
                // Setting the property records the showing, and the waiting time and the count go
                // by that.
                DuzuCache.CanShowMandatoryRakePopUp = true;
                shown.Add(hour);
            }
        Assert.Equal([0, 24, 48], shown);
    }

    [Fact]
    public void Dates_keep_to_their_formats()
    {
        Store.SaveStringToCache("date", "Mon 05 Feb 3:07 PM 2024");
        Assert.Equal(new(2024, 2, 5, 15, 7, 0), Store.GetDateTimeFromCache("date", default));
        Store.SaveStringToCache("date", "2024-02-05");
        // A date in another format is not guessed at but gives the default that was passed in.
        Assert.Equal(default, Store.GetDateTimeFromCache("date", default));
    }
}
