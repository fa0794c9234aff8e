using System.Collections;
using System.Globalization;
using System.Reflection;

namespace Duzu.Tests;

/// <summary>Players take turns at one device, and one of them plays an evening.</summary>
public sealed class LeftBehindTests : SlowTable
{
    private const int MostPresses = 25;

    /// <summary>What belongs to the program: what it has read or counted since it was started.</summary>
    private static readonly string[] ofProgram_ =
    [
        "SceneController.scenesLoadedTillNow", "StoreController.<statsent>", "LanguageManager.dynamicTables", "SoundManager.", "AssetBundleManager.",
        "UIGradientLut.",
    ];

    public LeftBehindTests()
    {
        foreach (var name in new[] { "winStreak", "collectionEvent", "race", "puzzles", "miniEvents", "coOp", "referralProgramme" }.Where(QuietDays.IsThere))
            SetContent(name, QuietDays.Shipped(name));
        // Cups that can be entered, and begin when the evening is over: none calls away from a game.
        SetContent("tournaments", QuietDays.BeginAt(Calendar.Now.AddMinutes(24).UtcDateTime, QuietDays.Shipped("tournaments")));
    }

    private void Come()
    {
        Tap("guestLoginButton");
        // What signing in would bring is said before.
        if (play.Texts.Contains(LanguageManager.Instance.GetText("LOGIN_NATIVE_TITLE"))) Tap("SecondaryButton");
        Await(AllIsAnswered);
        stage.Advance(5);
        Await(AllIsAnswered);
    }

    /// <summary>Signs the player out for good: the device knows nobody any more.</summary>
    /// <returns>The values that are left behind.</returns>
    private Dictionary<string, string> Leave()
    {
        LoginController.Instance.OnLogout(new());
        DuzuCache.WaitingPlayers = [];
        DuzuCache.SaveUserModel("");
        DuzuCache.SaveUserInfo("", SNUID.GUEST, "", "");
        Await(() => play.Find("guestLoginButton") != null);
        stage.Advance(3);
        return Remains();
    }

    /// <summary>Opens an entry of the lobby, and presses all that can be pressed in it and in what that opens.</summary>
    private void LookInto(LobbyEntry entry)
    {
        entry.Press();
        stage.Advance(2);
        var pressed = new HashSet<string>();
        for (var press = 0; press < MostPresses && InLobby && PopupController.Instance.Foremost is { } popup; press++)
        {
            var button = popup.GetComponentsInChildren<Button>().FirstOrDefault(button => button is { IsRunning: true, Interactable: true }
                && button.Object.Name != "OverLay" && pressed.Add($"{popup.Name} {button.Object.Parent?.Name} {button.Object.Name}"));
            if (button == null || popup.Name.Contains("LinkProgress", StringComparison.Ordinal)) play.Press(Key.Escape);
            else button.Click();
            stage.Advance(1);
            LoopbackServer.Await(stage, () => NetworkController.Instance.OpenCalls == 0);
        }
        if (!InLobby) VisitLobby();
        PopupController.Instance.HideAllActivePopups();
        stage.Advance(1);
    }

    private void PlayGame()
    {
        Join(RuleType.CLASSIC, GameType.TYPE_1v1);
        PlayOn(() => Game.IsGameOver);
        Pass(() => play.Find("LobbyBtn") != null);
        stage.Advance(5);
    }

    private void PlayEvening()
    {
        PlayGame();
        Tap("LobbyBtn");
        Await(() => InLobby);
        Levels.Reach(backend, 25);
        backend.Database.Change(() => Service<Purses>().Add(Player.Pid, "test", coins: 100_000, cash: 1000));
        FetchReceipt();
        Connect();
        foreach (var entry in Enum.GetValues<LobbyPlace>().SelectMany(LobbyEntries.Running).Where(entry => entry.Name != "linked_accounts").ToArray())
            LookInto(entry);
        // Somebody's link that the server doesn't hear of, something that flies to a place behind "All events", and a new level.
        Lose("/earn/chips", times: 99);
        PromoController.ClaimLater("AAA0000");
        ActionInitiateFlyIconToTarget.Create(new(LobbyEntries.Listed[^1].Name, "Art/key")).RunAction();
        stage.Advance(3);
        PopupController.Instance.HideAllActivePopups();
        DuzuCache.CelebratedLevel = 1;
        LevelUpPopup.ToldAfterGame(25);
        PlayGame();
    }

    [Fact]
    public void Nothing_of_a_players_evening_is_left_for_the_next_one()
    {
        Leave();
        Come();
        var before = Leave();
        Come();
        var player = Player.Pid;
        PlayEvening();
        // What says whose it is may stay.
        var left = Leave().Where(left => left.Value != before.GetValueOrDefault(left.Key) && !left.Value.Contains(player, StringComparison.Ordinal)).ToArray();
        Assert.True(left.Length == 0, string.Join('\n', left));
    }

    [Fact]
    public void Who_signs_out_leaves_no_lobby_for_whoever_is_not_known_yet()
    {
        Await(() => DuzuCache.LastLobby.Count > 0);
        ApplicationController.Instance.OnReload();
        DuzuCache.SaveUserInfo("", SNUID.GUEST, "", "");
        stage.Advance(2);
        Assert.Empty(DuzuCache.LastLobby);
    }

    /// <summary>All simple values in static fields, features and lobby entries, and which controllers there are.</summary>
    private static Dictionary<string, string> Remains()
    {
        const BindingFlags Declared = BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
        var game = typeof(Feature).Assembly;
        var found = new Dictionary<string, string>();
        foreach (var type in game.GetTypes().Where(type => !type.ContainsGenericParameters && !type.IsDefined(typeof(CompilerGeneratedAttribute))))
            Add(type.Name, type.GetFields(Declared | BindingFlags.Static).Where(field => !field.IsLiteral), null);
        foreach (var feature in FeatureList.All) AddFieldsOf(feature.GetType().Name, feature);
        foreach (var entry in LobbyEntries.All) AddFieldsOf(entry.Name, entry);
        return found.Where(value => !Array.Exists(ofProgram_, value.Key.StartsWith)).ToDictionary();

        void AddFieldsOf(string name, object item)
        {
            for (var type = item.GetType(); type != null && type.Assembly == game; type = type.BaseType) Add(name, type.GetFields(Declared | BindingFlags.Instance), item);
        }

        void Add(string name, IEnumerable<FieldInfo> fields, object? item)
        {
            foreach (var field in fields)
                if (Write(field.GetValue(item)) is { } text) found[$"{name}.{field.Name}"] = text;
        }
    }

    /// <summary>The text of a simple value; null for any other.</summary>
    private static string? Write(object? value)
    {
        switch (value)
        {
            case null: return "";
            case string text: return text;
            case PlayerSession.IPart controller: return controller.GetType().Name;
            // What isn't asked for yet is made anew.
            case not null when IsKind(typeof(PerSession<>)):
                return Write(value.GetType().GetField("value_", BindingFlags.Instance | BindingFlags.NonPublic)!.GetValue(value));
            case ITuple parts: return Join(Enumerable.Range(0, parts.Length).Select(i => parts[i]));
            case IDictionary map: return Join(map.Keys.Cast<object>().Concat(map.Values.Cast<object>()));
            case IEnumerable items when items is ICollection || IsKind(typeof(HashSet<>)): return Join(items.Cast<object?>());
            default: return value.GetType().IsValueType ? Convert.ToString(value, CultureInfo.InvariantCulture) : null;
        }

        bool IsKind(Type kind) => value.GetType() is { IsGenericType: true } type && type.GetGenericTypeDefinition() == kind;
        static string? Join(IEnumerable<object?> values) => values.Select(Write).ToArray() is var texts && texts.Contains(null) ? null : string.Join(' ', texts);
    }
}
