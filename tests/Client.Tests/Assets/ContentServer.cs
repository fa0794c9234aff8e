using System.Collections.Concurrent;
using System.IO.Compression;

namespace Duzu.Tests;

/// <summary>A content server of the test's own, which the client's addresses lead to.</summary>
public sealed class ContentServer : IDisposable
{
    private readonly LoopbackServer server_;
    /// <summary>The files that it has, by the end of their address.</summary>
    public ConcurrentDictionary<string, byte[]> Files { get; } = [];
    public ConcurrentQueue<string> Asked { get; } = [];
    /// <summary>Whether lines to the server break.</summary>
    public volatile bool isAway;
    /// <summary>Whether a gateway answers while the server is away, instead of a line that breaks.</summary>
    public volatile bool hasGateway;

    public ContentServer()
    {
        server_ = new(context =>
        {
            var path = context.Request.Url!.AbsolutePath;
            Asked.Enqueue(path);
            var file = Files.FirstOrDefault(f => path.EndsWith(f.Key, StringComparison.Ordinal)).Value;
            if (isAway && hasGateway)
            {
                context.Response.ContentType = "text/html";
                LoopbackServer.Write(context, "<html>Please wait</html>");
            }
            else if (isAway) LoopbackServer.Break(context);
            else if (file == null) context.Response.StatusCode = 404;
            else context.Response.OutputStream.Write(file);
            return Task.CompletedTask;
        });
        ConstantsDuzu.AssetBundleBaseUrl = server_.Url + "bundles/";
    }

    public string Url => server_.Url;

    public static byte[] Bundle(string name, string type, string text)
    {
        var zip = new MemoryStream();
        using (var archive = new ZipArchive(zip, ZipArchiveMode.Create, true))
        {
            Write("manifest.json", $$"""{"assets":[{"name":"{{name}}","type":"{{type}}","file":"a"}]}""");
            Write("a", text);
            void Write(string file, string content)
            {
                using var writer = new StreamWriter(archive.CreateEntry(file).Open());
                writer.Write(content);
            }
        }
        return zip.ToArray();
    }

    public void Await(Stage stage, Func<bool> happened, [CallerArgumentExpression(nameof(happened))] string what = "") => LoopbackServer.Await(stage, () =>
    {
        stage.Step(.02);
        return happened();
    }, what);

    public void Dispose() => server_.Dispose();
}
