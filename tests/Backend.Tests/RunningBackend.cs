/*
 * Gives a derived test class a back end on a port and folder of its own, started before a test and
 * removed after it. Post is the usual way in: it sends a form through Envelope and unpacks the
 * code and payload, and Guest builds on it to make players. Service and Change reach past HTTP
 * into the running host.
 */
using Microsoft.Extensions.DependencyInjection;

namespace Duzu.Backend.Tests;

/// <summary>A back end of the test's own, over real HTTP, with its files in a temporary folder.</summary>
public abstract class RunningBackend : IAsyncLifetime
{
    protected readonly string folder_ = Directory.CreateTempSubdirectory("duzu").FullName;
    protected readonly HttpClient http_ = new();
    /// <summary>
    /// Can be replaced: a test plays a restart by disposing of it and starting another on the same
    /// folder, and the last one is disposed of at the end.
    /// </summary>
    protected BackendHost host_ = null!;

    public async Task InitializeAsync() => host_ = await BackendHost.Start(new(folder_, Ports.Take()));

    public async Task DisposeAsync()
    {
        // The host goes before the folder that it keeps its files in.
        await host_.DisposeAsync();
        http_.Dispose();
        Folders.Remove(folder_);
    }

    protected T Service<T>() where T : notnull => host_.Services.GetRequiredService<T>();
    protected void Change(Action work) => host_.Database.Change(work);

    protected async Task<(string Pid, string Token)> Guest()
    {
        var user = (await Post("/user/new_v2")).Payload["user"];
        return (user["pid"].Text, user["access_token"].Text);
    }

    /// <param name="path">The path of the call.</param>
    /// <param name="form">Its fields; "request_id" is the question's own id.</param>
    protected async Task<JSONNode> Envelope(string path, params (string Key, string Value)[] form)
    {
        // Without such a field the default pair has a null value, which becomes an empty id. The
        // id is handed over separately and left out of the form.
        var id = form.FirstOrDefault(f => f.Key == "request_id").Value ?? "";
        var answer = await http_.SendAsync(RequestId.Post(host_.Address + path, id,
            form.Where(f => f.Key != "request_id").Select(f => KeyValuePair.Create(f.Key, f.Value))));
        return JSONNode.Parse(await answer.Content.ReadAsStringAsync());
    }

    /// <summary>Claims what a clip brings.</summary>
    protected Task<(int Code, JSONNode Payload)> Watch(string pid, string token, string placement, string session, string? question = null) =>
        Post("/payment/ClientOfferWallReward",
            [
                ("pid", pid), ("access_token", token), ("request_id", question ?? session),
                .. Records.ToNode(WatchedClip.Of(pid, token, "1", 1, new Dictionary<string, string> { ["placementId"] = placement, ["guid"] = session }))
                    .Entries.Select(field => (field.Key, field.Value.Text)),
            ]);

    /// <summary>All that a finished purchase has given.</summary>
    protected static JSONNode Bought(JSONNode answer)
    {
        var all = JSONNode.Object();
        // Merges the grants into one object; where two share a key, the later value replaces the
        // earlier and isn't added to it.
        foreach (var (key, value) in AnswerForm.Of(typeof(FinishPurchaseResponse)).Granted(answer).SelectMany(grant => grant.Entries)) all[key] = value;
        return all;
    }

    protected async Task<(int Code, JSONNode Payload)> Post(string path, params (string Key, string Value)[] form)
    {
        var envelope = await Envelope(path, form);
        // The payload is JSON kept as text inside the envelope, so it is parsed a second time.
        return (envelope["returnCode"].Int, JSONNode.Parse(envelope["payload"].Text));
    }
}
