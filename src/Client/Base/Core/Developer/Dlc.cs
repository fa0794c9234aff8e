namespace Duzu;

/// <summary>For developers, in a view of their own: tries a bundle out. Each press of the space bar shows its dice once more.</summary>
public sealed class Dlc : Component
{
    private const string Template = "AquaDice";
    private Bundle? bundle;

    public string Url { get; set; } = "";

    protected override void OnStarted() => Log.Watch(Load());
    protected override void OnEnabled() => Stage.Pointers.KeyPressed += OnKey;
    protected override void OnDisabled() => Stage.Pointers.KeyPressed -= OnKey;

    private async Task Load()
    {
        using var request = WebRequest.Get(Url);
        await request.Send();
        if (request.Error.Length > 0) TWLogger.Log($"Dlc: {request.Error} {Url}");
        else bundle = new(Template, request.Bytes);
    }

    private void OnKey(KeyInput key)
    {
        if (key.Key == Key.Space && bundle?.Text(Template) is { } view) Views.Read(view, Template).SetParent(Object);
    }
}
