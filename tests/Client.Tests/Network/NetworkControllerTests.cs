/*
 * Posts requests to a loopback server and checks how NetworkController builds the form, judges the
 * answer, fills the payload and keeps tokens out of the log. Tests set answer_ and status_ first,
 * then call Post, which runs the stage until the callback has come; the server leaves the request
 * it got in body_. Two more tests cover the switch between main and other address and the notice
 * of network changes.
 */
using System.Web;

namespace Duzu.Tests;

public sealed class NetworkControllerTests : ClientWorld
{
    /// <summary>
    /// A payload with both ways of reading: name and age are filled by field name, and legs is
    /// fetched by Deserialize from inside "body". The fields are filled first, which lets a
    /// negative age make Deserialize throw.
    /// </summary>
    public sealed class Pet
    {
        public string name = "";
        public int age;
        public int legs;
        public void Deserialize(JSONNode node)
        {
            legs = node["body"]["legs"].Int;
            if (age < 0) throw new InvalidOperationException("no such age");
        }
    }

    /// <summary>
    /// Notes the thread on which it was read, so that Applied tells whether the side effects ran on
    /// a different one.
    /// </summary>
    public sealed class Herd : IBackgroundDeserializable
    {
        public int count;
        private int worker_;
        public bool Applied;
        public void DeserializeOnBackgroundThread(JSONNode node) => worker_ = Environment.CurrentManagedThreadId;
        public void ApplyMainThreadSideEffects() => Applied = worker_ != Environment.CurrentManagedThreadId;
    }

    private readonly LoopbackServer server_;
    private string body_ = "", answer_ = "";
    private int status_ = 200;

    /// <summary>
    /// The answer and status are read anew for each request, so a test can change them between
    /// posts.
    /// </summary>
    public NetworkControllerTests() => server_ = new(context =>
    {
        body_ = LoopbackServer.Read(context);
        LoopbackServer.Write(context, answer_, status_);
        return Task.CompletedTask;
    });

    public override void Dispose()
    {
        server_.Dispose();
        base.Dispose();
    }

    /// <summary>
    /// Sends one request and waits for its answer. It also checks for each test that the callback
    /// runs on the thread that drives the stage, as callbacks may touch the game's state.
    /// </summary>
    private ResponsePayload<T> Post<T>(Dictionary<string, string>? fields = null, bool checksum = true) where T : class, new()
    {
        ResponsePayload<T>? answer = null;
        var thread = 0;
        NetworkController.Instance.PostRequestAsync<T>(server_.Url + "user/getPet", fields ?? [],
            a => (answer, thread) = (a, Environment.CurrentManagedThreadId), checksum);
        LoopbackServer.Await(stage, () => answer != null);
        Assert.Equal(Environment.CurrentManagedThreadId, thread);
        return answer!;
    }

    /// <summary>
    /// The payload travels as text inside the envelope, not as a nested object, so it is encoded
    /// before it is put in.
    /// </summary>
    private static string Envelope(int code, string payload, string h = "1") =>
        $$"""{"returnCode":{{code}},"payload":{{JSONNode.Parse(Records.WriteTyped(payload))}},"h":"{{h}}"}""";

    private const string Cat = """{"name":"Miau","age":3,"body":{"legs":4}}""";

    /// <summary>
    /// A return code other than 0 becomes the error even when the status is bad too: 500 with code
    /// 6 gives 6. With code 0 the status decides, 404 giving 3 and 503 giving 1. An empty h gives
    /// error 4 only if the checksum is asked for. Failure doesn't always mean no payload: codes 9
    /// and 6 and status 503 still deliver it.
    /// </summary>
    [Theory]
    [InlineData(200, 0, "1", true, true, 0, true)]
    [InlineData(200, 0, "", true, false, 4, false)]
    [InlineData(200, 0, "", false, true, 0, true)]
    [InlineData(200, 9, "1", true, false, 9, true)]
    [InlineData(200, 99, "1", true, false, 99, false)]
    [InlineData(404, 0, "1", true, false, 3, false)]
    [InlineData(503, 0, "1", true, false, 1, true)]
    [InlineData(500, 6, "1", true, false, 6, true)]
    public void Every_answer_is_judged(int status, int code, string h, bool checksum, bool success, int error, bool payload)
    {
        (status_, answer_) = (status, Envelope(code, Cat, h));
        var answer = Post<Pet>(checksum: checksum);
        Assert.Equal((success, error, payload), (answer.Success, answer.ErrorCode, answer.Payload != null));
        // Legs being 4 shows that Deserialize ran, not just the filling of fields.
        if (payload) Assert.Equal(("Miau", 3, 4), (answer.Payload!.name, answer.Payload.age, answer.Payload.legs));
    }

    [Fact]
    public void A_server_with_nothing_to_say_has_answered()
    {
        // A payload of null counts as success and gives an empty object, so callers needn't check
        // for null.
        answer_ = Envelope(0, "null");
        Assert.True(Post<Pet>() is { Success: true, Payload: not null });
    }

    /// <summary>
    /// A page in place of JSON, no text, and a payload whose Deserialize throws all end in the same
    /// error 8, with a message and a counted failure named after the last part of the address.
    /// </summary>
    [Theory]
    [InlineData("<html>", 8)]
    [InlineData("", 8)]
    [InlineData("""{"returnCode":0,"payload":"{\"age\":-1}","h":"1"}""", 8)]
    public void An_unreadable_answer_says_why(string text, int error)
    {
        answer_ = text;
        var answer = Post<Pet>();
        Assert.Equal((false, error), (answer.Success, answer.ErrorCode));
        Assert.NotEmpty(answer.ErrorMsg);
        Assert.Contains("request_parsed/getPet/failure///", counted);
    }

    [Fact]
    public void Nobody_there_is_code_seven_and_large_answers_are_read_aside()
    {
        answer_ = Envelope(0, """{"count":12}""");
        Assert.Equal((12, true), (Post<Herd>().Payload!.count, Post<Herd>().Payload!.Applied));
        // With nobody listening there is no answer to judge; this is told by code 7 and an empty
        // message.
        server_.Dispose();
        Assert.Equal((7, ""), (Post<Pet>().ErrorCode, Post<Pet>().ErrorMsg));
    }

    private sealed class Regatta : Vantor.AbstractFeatureController
    {
        public int Place { get; private set; }
        protected override void HandleFeatureInfo(string featureId, JSONNode info) => Place = info["place"].Int;
    }

    [Fact]
    public void Any_answer_can_bring_news_for_live_events()
    {
        Vantor.VantorController.Instance.RegisterFeatureController(new Vantor.VantorFeatureEntry<Regatta> { featureId = "TR", featureName = "regatta" });
        var regatta = Vantor.VantorController.Instance.GetFeatureHandler<Regatta>("TR")!;
        // A name that isn't registered is skipped without harm to the others; "regatta" leads to
        // the controller through its featureName.
        answer_ = Envelope(0, """{"name":"Miau","data":{"VTR":{"unknown":{},"regatta":{"spring":{"PE":{"place":2}}}}}}""");
        var before = 0;
        // The place is read inside the callback, so it is 2 only if the news was handed out before
        // the caller got the answer. In the other order it would stay 0 and the wait would fail.
        NetworkController.Instance.PostRequestAsync<Pet>(server_.Url, [], _ => before = regatta.Place);
        LoopbackServer.Await(stage, () => before != 0);
        Assert.Equal(2, before);
    }

    [Fact]
    public void The_form_is_ordered_signed_and_carries_the_device()
    {
        answer_ = Envelope(0, "{}");
        ExperimentController.Instance.AddExperiment(ExperimentNames.DUZU_CHECKSUM_NEW_LOGIC_TEMP, 2);
        // The fields are given out of order, with an empty value, with characters outside ASCII
        // and with a duid that the client must overwrite.
        Post<EmptyResponse>(new() { ["a_b"] = "é & 😀", ["Z"] = "1", ["aB"] = "", ["duid"] = "forged" });
        var form = HttpUtility.ParseQueryString(body_);
        // The order is by character code: "Z" comes before "a", and "aB" before "a_b". The
        // device's fields follow and the checksum h closes the form.
        Assert.Equal("Z aB a_b duid installOS h", string.Join(' ', form.AllKeys));
        Assert.Equal(("é & 😀", DuzuCache.Duid), (form["a_b"], form["duid"]));
        // The form carries the text unharmed, but the checksum is taken with each UTF-16 unit
        // outside ASCII as a question mark: one for é and two for the emoji.
        Assert.Equal(form["h"],
            NetworkController.createChecksum([new("Z", "1"), new("aB", ""), new("a_b", "? & ??"), new("duid", DuzuCache.Duid), new("installOS", "gplay")]));
        // A fixed result for a known input, so that a change of the algorithm is noticed even if
        // the form and this test both call the same method.
        Assert.Equal("ccff2fee4b15e0b46f79f86ce5d1de59163bb483", NetworkController.createChecksum([new("a", "b")]));
    }

    [Fact]
    public void Tokens_never_reach_the_log()
    {
        // The inner payload lacks its closing brace, so it can't be read and its text is logged.
        // The tokens in it are written with and without spaces around the colon, and both forms
        // must be masked.
        answer_ = """{"payload":"{\"accessToken\":\"secret1\",\"access_token\" : \"secret2\"","userToken":"secret3"}""";
        Post<Pet>();
        NetworkController.Instance.PostRequestAsync<Pet>(server_.Url, new() { ["access_token"] = "secret4", ["code"] = "secret5", ["pid"] = null! });
        var log = ReadLog("client.log");
        // These two lines must be there first; otherwise the last check would pass on an empty
        // log.
        Assert.Contains("payload text is", log);
        Assert.Contains("key :pid", log);
        Assert.DoesNotContain("secret", log);
    }

    [Fact]
    public void Two_failures_in_a_row_switch_the_address_and_many_runs_remember_it()
    {
        var key = "tw:t:main_server_failed_retires" + DuzuCache.Pid;
        var api = new UserApiController("main", "other");
        api.onRequestFailure();
        // A success in between starts the count anew, so the next failure is again the first and
        // the address stays.
        api.onRequestSuccess();
        api.onRequestFailure();
        Assert.Equal("main", api.getActiveApiUrl());
        api.onRequestFailure();
        Assert.Equal("other", api.getActiveApiUrl());
        api.onRequestSuccess();
        api.onRequestSuccess();
        // Two successes on the other address add only one to the stored count.
        Assert.Equal(1, DuzuCacheReaderWriter.Instance.GetIntFromCache(key));
        // With 7 stored, a new controller starts on the other address at once. Two failures there
        // lead back to main, so the choice isn't final.
        DuzuCacheReaderWriter.Instance.SaveIntToCache(key, 7);
        var last = new UserApiController("main", "other");
        Assert.Equal("other", last.getActiveApiUrl());
        last.onRequestFailure();
        last.onRequestFailure();
        Assert.Equal("main", last.getActiveApiUrl());
    }

    [Fact]
    public void Changes_of_the_network_are_told_once()
    {
        var told = 0;
        var network = NetworkController.Instance;
        network.OnNetworkTypeChange.Add(() => told++);
        // Time passes without a change first, so the count of 1 below can only come from the
        // change itself.
        stage.Advance(1);
        try
        {
            Network.Pretended = Reachability.NotReachable;
            stage.Advance(2);
            Assert.Equal((1, true), (told, network.IsUserOffline()));
            Assert.False(network.CheckForOnlineAndShowPopup("buy"));
            Assert.Contains("debug/user_offline/buy///", counted);
        }
        finally { Network.Pretended = null; }
        // Pretended is shared by all tests and is reset in the finally block above, even when a
        // check fails.
        SessionController.Instance.OnlineLoginInProgress = true;
        Assert.False(network.IsUserOffline());
    }
}
