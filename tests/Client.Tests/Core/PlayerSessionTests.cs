/*
 * Checks that a sign-out or a reload leaves nothing of one player to the next. A loopback server
 * answers as anna or bert, whichever player_ names, and mayAnswer_ can hold back its answers to
 * other calls than the login. SignIn drives the stage until the lobby is loaded and the right
 * player is in it. The tests then sign out or reload and look at what is left, above all through
 * Remains, which follows references from the game's static fields in search of Anna's mark.
 */
using System.Reflection;

namespace Duzu.Tests;

/// <summary>One player signs out, another signs in.</summary>
public sealed class PlayerSessionTests : ClientWorld
{
    /// <summary>
    /// Must match what Record makes of its default name: "anna" and an s. Bert's texts don't
    /// contain it.
    /// </summary>
    private const string Mark = "annas";

    private readonly LoopbackServer backend_;
    private readonly ManualResetEventSlim mayAnswer_ = new(true);
    /// <summary>
    /// Read anew for each request and by SignIn, so it has to change after one player has left and
    /// before the next signs in.
    /// </summary>
    private string player_ = "anna";

    public PlayerSessionTests()
    {
        backend_ = new(context =>
        {
            var path = context.Request.Url!.AbsolutePath;
            var payload = path.EndsWith("_v2") ? player_ == "anna" ? Record() : Bert
                : path.EndsWith("getUserExtendedInfo") ? $$"""{"friendsData":"{{player_}}s"}"""
                : "{}";
            // Logins pass even while the gate is shut, so Bert can come in while Anna's claim is
            // still unanswered.
            if (!path.EndsWith("_v2")) mayAnswer_.Wait();
            var envelope = JSONNode.Object();
            (envelope["returnCode"], envelope["payload"], envelope["h"]) = (0, payload, "1");
            LoopbackServer.Write(context, envelope.ToString());
            return Task.CompletedTask;
        });
        SignInAt($"http://{backend_.Address}");
    }

    public override void Dispose()
    {
        base.Dispose();
        // Lets go of handlers that still wait at the gate before the server is taken down.
        mayAnswer_.Set();
        backend_.Dispose();
        UserApiController.Forget();
    }

    private const string Bert = """{ "user": { "pid": "berts-pid", "access_token": "t", "loginCount": 1 } }""";

    /// <summary>Every text that a login can bring is the player's own.</summary>
    private static string Record(string name = "anna")
    {
        // The fields are found by reflection, so a text added to the login later is marked without
        // a change here. In the maps both key and value carry the mark. The few fields that need
        // working values are overwritten afterwards.
        var user = JSONNode.Object();
        foreach (var text in typeof(UserGetResponseData).GetFields().Where(field => field.FieldType == typeof(string)))
            user[text.Name] = $"{name}s {text.Name}";
        foreach (var map in (string[])["experiments", "inventoryPackOverride", "minBetMandateRakeConfig"])
        {
            var node = user[map] = JSONNode.Object();
            node[$"{name}s"] = $"{name}s {map}";
        }
        (user["pid"], user["access_token"], user["snid"], user["loginCount"], user["country"]) = ($"{name}s-pid", $"{name}s-token", 0, 1, "");
        // A guest would stay on the device.
        user["linkedProviders"] = JSONNode.Array(["google"]);
        var answer = JSONNode.Object();
        answer["user"] = user;
        return answer.ToString();
    }

    private void SignIn()
    {
        // Gives up after 600 rounds of a tenth of a second, and the assertion below then tells who
        // is signed in, if anybody.
        for (var i = 0; i < 600 && !(SceneController.Instance.IsLobbyLoaded() && LoginController.Instance.IsLoggedIn); i++)
        {
            stage.Advance(.1);
            LoopbackServer.Await(stage, () => !UserController.Instance.userFetchInProgress_);
        }
        Assert.Equal((true, player_ + "s-pid"), (LoginController.Instance.IsLoggedIn, UserController.GetCurrentUser()?.Pid));
    }

    /// <summary>Rows outlive the players: whoever signs in next has controllers of their own.</summary>
    [Fact]
    public void What_features_add_keeps_no_controller()
    {
        // A delegate whose target is a part of the session would keep that controller alive in the
        // row and call it for the next player.
        var kept = from feature in FeatureList.All from row in feature.Rows from field in Fields(row.GetType())
                   where field.GetValue(row) is Delegate { Target: PlayerSession.IPart } select $"{feature.GetType().Name}: {row.GetType().Name}.{field.Name}";
        Assert.Empty(kept);

        // Reflection doesn't return the private fields of base classes, so each class in the chain
        // is asked for its own.
        static IEnumerable<FieldInfo> Fields(Type? type) =>
            type == null
                ? []
                : type.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly).Concat(Fields(type.BaseType));
    }

    [Fact]
    public void Nothing_of_a_player_is_left_for_the_next_one()
    {
        SignIn();
        stage.Advance(10);
        // Shuts the gate so that the claim is still open when Anna signs out. Its answer comes
        // only after Bert has signed in, and must not reach her callback.
        mayAnswer_.Reset();
        NetworkController.Instance.PostRequestAsync<EmptyResponse>(UserApiController.Instance.getActiveApiUrl() + "/user/claim", [],
            _ => Assert.Fail("Anna has gone"));
        // Shows that the search does find Anna while she is here. Without this, finding nothing at
        // the end would prove nothing.
        Assert.InRange(Remains.Of(Mark).Count, 10, 1000);
        LoginController.Instance.OnLogout();
        stage.Advance(3);
        player_ = "bert";
        stage.Scenes.FindComponents<Button>(false).Single(b => b.Object.Name == "guestLoginButton").Click();
        SignIn();
        // Cleared so that the claim counted below can only be the late answer.
        counted.Clear();
        mayAnswer_.Set();
        LoopbackServer.Await(stage, () => counted.Contains("request_parsed/claim/success///"));
        stage.Advance(10);
        Assert.Equal("", string.Join('\n', Remains.Of(Mark)));
    }

    [Fact]
    public void What_is_still_on_the_screen_asks_nothing_that_the_next_player_goes_on_with()
    {
        SignIn();
        ApplicationController.Instance.OnReload();
        stage.Advance(5);
        // A controller that exists at this point would be taken over by whoever signs in next.
        Assert.Equal((null, null, null), (ChestController.NullableInstance, StoreController.NullableInstance, LeagueController.NullableInstance));
        Assert.DoesNotContain("NullReference", ReadLog("client.log"));
    }

    [Fact]
    public void Reloads_in_quick_succession_end_in_one_session()
    {
        SignIn();
        for (var i = 0; i < 50; i++)
        {
            LoginController.Instance.ReloadGame();
            // Between none and six frames pass before the next reload, so it interrupts the one
            // before at different stages. After i = 0, 7 or 14 it follows at once.
            for (var frames = i % 7; frames > 0; frames--) stage.Step(.05);
        }
        SignIn();
        stage.Advance(10);
        // Two permanent roots of one name would mean that an earlier session left its objects
        // behind.
        Assert.Equal([], stage.Scenes.Permanent.Roots.CountBy(root => root.Name).Where(count => count.Value > 1));
        Assert.Equal([SceneController.Instance.PopUpScene, SceneController.LOBBY_SCENE_NAME], stage.Scenes.Loaded.Select(scene => scene.Name));
        Assert.DoesNotContain("xception", ReadLog("reports.log"));
    }

    /// <summary>Looks through all that static fields of the game hold.</summary>
    private static class Remains
    {
        /// <summary>
        /// Goes breadth first and notes the path to each value, so that a find names the fields
        /// that lead to it. Objects are marked as seen by reference, which ends cycles.
        /// </summary>
        public static List<string> Of(string mark)
        {
            var seen = new HashSet<object>(ReferenceEqualityComparer.Instance);
            var queue = new Queue<(object Value, string Path)>();
            var found = new List<string>();
            foreach (var type in typeof(PlayerSession).Assembly.GetTypes().SelectMany(Closed))
                foreach (var field in type.GetFields(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic).Where(field => !field.IsLiteral))
                    Add(field.GetValue(null), $"{type.Name}.{field.Name}");
            while (queue.TryDequeue(out var item))
            {
                if (item.Value is string text)
                {
                    if (text.Contains(mark)) found.Add($"{item.Path}: {text}");
                    continue;
                }
                if (item.Value is Array array)
                {
                    foreach (var one in array) Add(one, item.Path + "[]");
                    continue;
                }
                // Climbs to the base classes, whose private fields would otherwise be missed.
                for (var type = item.Value.GetType(); type != null; type = type.BaseType)
                    foreach (var field in type.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))
                        Add(field.GetValue(item.Value), $"{item.Path}.{field.Name}");
            }
            return found;

            void Add(object? value, string path)
            {
                // Leaves out values that can hold no text, runtime objects such as types and
                // threads, the test's own world and a few named classes. Delegates are followed,
                // so a forgotten handler leads to its target.
                if (value == null || value is Pointer or MemberInfo or Assembly or Thread or Task or ClientWorld or TW.StatsController or TW.TWPushToServer
                    or CrashReports
                    or StoredSettings || value.GetType() is { IsPrimitive: true } or { IsEnum: true })
                    return;
                if (value is Array { Length: > 0 } array && array.GetType().GetElementType()!.IsPrimitive) return;
                // A struct is boxed anew whenever it is read, so its reference tells nothing and
                // it is queued without the check.
                if (value.GetType().IsValueType || seen.Add(value)) queue.Enqueue((value, path));
            }
        }

        /// <summary>
        /// Static fields of an open generic type have no value to read; they exist once per closed
        /// type.
        /// </summary>
        private static IEnumerable<Type> Closed(Type type) => type.ContainsGenericParameters ? [] : Bases(type);

        private static IEnumerable<Type> Bases(Type type)
        {
            // Static fields of a generic base are reached only through a type that closes it, so
            // the chain is followed as long as the bases are generic. The first one that isn't
            // generic is still returned, and ends it.
            for (Type? one = type; one != null; one = one.IsGenericType || one == type ? one.BaseType : null) yield return one;
        }
    }
}
