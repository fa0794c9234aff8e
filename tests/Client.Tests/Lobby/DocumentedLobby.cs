using System.Collections.Concurrent;
using System.Web;

namespace Duzu.Tests;

/// <summary>The lobby of the documents' player. The server says what stands in them, and nothing else.</summary>
public abstract class DocumentedLobby : ClientWorld
{
    /// <summary>The fields that every call has.</summary>
    private static readonly HashSet<string> common_ = ["access_token", "pid", "duid", "installOS", "h", "client_version"];

    private const string Player = "70415523";

    private readonly LoopbackServer server_;
    private readonly string[] features_;
    private readonly ConcurrentQueue<string> differences_ = [];
    protected readonly TestStage play;

    /// <param name="features">The features whose documents the server knows, by their folders.</param>
    protected DocumentedLobby(params string[] features) : base(Documents.Now)
    {
        features_ = [.. features, "User"];
        server_ = new(context =>
        {
            var path = context.Request.Url!.AbsolutePath;
            if (Answer(path, HttpUtility.ParseQueryString(LoopbackServer.Read(context))) is { } answer)
            {
                var envelope = JSONNode.Object();
                (envelope["returnCode"], envelope["payload"]) = (path == refused ? refusal : 0, answer.ToString());
                if (unsigned.Length == 0 || !path.StartsWith(unsigned, StringComparison.Ordinal)) envelope["h"] = "1";
                LoopbackServer.Write(context, envelope.ToString());
            }
            else context.Response.StatusCode = 404;
            return Task.CompletedTask;
        });
        play = new(stage);
        SignInAt(server_.Url);
        Await(AllIsAnswered);
        stage.Advance(1);
    }

    public override void Dispose()
    {
        server_.Dispose();
        base.Dispose();
        UserApiController.Forget();
    }

    /// <summary>Changes what a login says, and may let the player wait for it.</summary>
    protected volatile Action<JSONNode> retellLogin = static _ => { };
    /// <summary>The path that is refused, with the answer that the documents have for that.</summary>
    protected volatile string refused = "";
    /// <summary>The return code with which <see cref="refused"/> is answered.</summary>
    protected volatile int refusal;
    /// <summary>The path that is answered with an empty object.</summary>
    protected volatile string nodded = "";
    /// <summary>Answers to this path, and to those that begin with it, have no digest.</summary>
    protected volatile string unsigned = "";
    /// <summary>Answers, by path, that replace the documented ones: other forms that servers have.</summary>
    protected readonly ConcurrentDictionary<string, string> said = [];
    /// <summary>The paths that were asked.</summary>
    protected readonly ConcurrentQueue<string> asked = [];

    /// <summary>How calls of these features differ from the documents.</summary>
    protected IReadOnlyCollection<string> Differences => differences_;

    private JSONNode? Answer(string path, System.Collections.Specialized.NameValueCollection form)
    {
        asked.Enqueue(path);
        if (path is "/user/new_v2" or "/user/rget_v2" || path.EndsWith("/get_v2", StringComparison.Ordinal))
        {
            var login = Documents.Merge("login", features_.Reverse());
            retellLogin(login);
            return login;
        }
        path = path.Replace($"/{Player}/", "/{pid}/");
        if (said.TryGetValue(path, out var text)) return JSONNode.Parse(text);
        if (path == "/user/getUserExtendedInfo") return Documents.Merge("extended", features_.Reverse());
        if (path == "/receipt/get") return Documents.Merge("receipt", features_.Reverse());
        if (path == nodded) return JSONNode.Object();
        if (path == refused) return features_.Select(feature => Documents.Read($"{feature}/calls.json")[path]["refused"]).First(answer => answer.IsObject);
        var sent = form.AllKeys.Where(key => !common_.Contains(key!)).Order().ToArray();
        // Several features may use one path.
        var calls = features_.Where(feature => Documents.Merge("calls", [feature]).Has(path)).Select(feature => Documents.Calls(feature, path))
            .Where(call => call.Answers.Length > 0).ToArray();
        if (calls.Length == 0) return null;
        var meant = Array.FindIndex(calls,
            call => Array.Exists(call.Requests,
                request => request.Entries.Select(field => field.Key).Where(key => !common_.Contains(key)).Order().SequenceEqual(sent)));
        if (meant < 0) differences_.Enqueue($"{path}: {string.Join(", ", sent)}");
        return calls[Math.Max(0, meant)].Answers[0];
    }

    protected void Await(Func<bool> happened, [CallerArgumentExpression(nameof(happened))] string what = "") => LoopbackServer.Await(stage, () =>
    {
        Thread.Sleep(1);
        stage.Step(1 / 60.0);
        return happened();
    }, what);

    /// <summary>Presses something, and waits until what that opens stands still.</summary>
    protected void Tap(string id)
    {
        play.Tap(id);
        play.Advance(1);
    }
}
