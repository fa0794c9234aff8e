using SkiaSharp;
using Vantor;

namespace Duzu;

/// <summary>An event's pictures, texts and sounds, which come in a bundle of its own. Until that has been fetched they are missing.</summary>
/// <typeparam name="T">The record with the event's names and texts.</typeparam>
/// <param name="atOnce">Pictures that are drawn as soon as they are there.</param>
public abstract class EventAssets<T>(Func<T, IEnumerable<string>> atOnce) where T : LocalizeFeatureAsset, new()
{
    private string bundle_ = "";
    private uint version_;
    private NonInventoryAB? resolver_;
    private readonly Dictionary<string, Task<SoundClip>> clips_ = [];

    protected T? Config { get; private set; }
    public bool AssetBundleLoaded => Config != null;

    /// <summary>Finds the bundle that an event's configuration names.</summary>
    public void Resolve(AssetBundleDetails? details, Action ready, uint crc = 0)
    {
        if (details is not { name.Length: > 0 }) return;
        var version = (uint)Math.Max(0, details.version);
        if ((details.name, version) == (bundle_, version_) && AssetBundleLoaded) return;
        // Another one may have begun meanwhile.
        resolver_?.Cleanup();
        clips_.Clear();
        (bundle_, version_, Config, resolver_) = (details.name, version, null, new(details.type, details.name, version, crc));
        resolver_.Resolve(art =>
        {
            if (art.Record<T>() is not { } config) return;
            config.Initialize();
            Config = config;
            Prepare(atOnce(config));
            ready();
            OnResolved(ready);
        });
    }

    /// <summary>Called when the bundle is there, for events that load more bundles after it.</summary>
    /// <param name="ready">Called each time that something has come.</param>
    protected virtual void OnResolved(Action ready) { }

    /// <summary>The name of the bundle with the event's pictures. Events that have a separate bundle for their pictures override this.</summary>
    protected virtual string PictureBundle => bundle_;

    /// <summary>The path of a picture, under which it's drawn in just the size that is needed; null while it isn't there.</summary>
    public string? ArtOf(string name) => name.Length == 0 ? null : AssetBundleManager.getAssetBundle(PictureBundle)?.ArtPath(name);

    public virtual SKImage? GetSprite(string name) => AssetBundleManager.getAssetBundle(PictureBundle)?.Picture(name);

    /// <summary>A record of the bundle; null while it isn't there.</summary>
    protected TRecord? GetRecord<TRecord>() where TRecord : class => AssetBundleManager.getAssetBundle(bundle_)?.Record<TRecord>();

    /// <summary>Plays one of the event's own sounds; stays silent when the event has no such sound.</summary>
    public void PlaySound(string name) => Log.Watch(WithSound(name, static clip => SoundManager.Instance.PlaySound(clip, SOUNDPOOL.COMMON)));

    /// <summary>Plays the event's music until the popup closes.</summary>
    public void PlayMusic(string name, PopupBase popup) => Log.Watch(WithSound(name, clip =>
    {
        if (popup.IsRunning) SoundManager.Instance.PlayBgMusic(clip, SOUNDPOOL.MUSIC, true, popup.Object.Name);
    }));

    private async Task WithSound(string name, Action<SoundClip> play)
    {
        if (!clips_.TryGetValue(name, out var clip))
        {
            if (AssetBundleManager.getAssetBundle(bundle_)?.Text(name) is not { } recipe) return;
            clips_[name] = clip = Task.Run(() => SoundRecipe.Parse(recipe).Render(name));
        }
        play(await clip);
    }

    /// <summary>Draws pictures in advance, before somebody wants to see them.</summary>
    public void Prepare(IEnumerable<string> names)
    {
        var all = names.ToArray();
        Log.Watch(Task.Run(() => { foreach (var name in all) GetSprite(name); }));
    }
}
