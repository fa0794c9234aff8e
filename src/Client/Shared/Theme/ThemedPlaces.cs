/*
 * Fills places in a view with a theme's picture, colour or whole view, and hides them without one.
 * The base class looks up the asset by the subclass's type and the place's id, and the subclasses
 * decide how to show and remove it. A place starts out removed, then tries its asset when enabled
 * and again when the theme controller reports a theme ready.
 */
namespace Duzu;

/// <summary>A place in a view that a theme can give another look. Without a theme it shows nothing.</summary>
public abstract class ThemeAbstractComponent : Component
{
    public ThemeAssetId AssetTd { get; set; }

    protected abstract ThemeAssetType GetAssetType { get; }
    protected abstract void ApplyTheme(ThemeAsset asset);
    protected abstract void RemoveTheme();

    protected override void OnCreated() => RemoveTheme();

    protected override void OnEnabled()
    {
        TryAppyingTheme();
        Follow(ThemeController.Instance.OnThemeReady, TryAppyingTheme);
        Follow(ThemeController.Instance.OnRemoveTheme, RemoveTheme);
    }

    private void TryAppyingTheme()
    {
        // When no asset is found the present look stays: only RemoveTheme hides a place.
        if (ThemeController.Instance.GetAssetFromBundle(GetAssetType, AssetTd) is { } asset) ApplyTheme(asset);
    }
}

/// <summary>Shows the theme's picture in the picture beside it.</summary>
public sealed class ThemeImage : ThemeAbstractComponent
{
    protected override ThemeAssetType GetAssetType => ThemeAssetType.Sprite;

    protected override void ApplyTheme(ThemeAsset asset)
    {
        var picture = GetComponent<Picture>()!;
        picture.Art = ThemeController.Instance.GetArt(asset) ?? "";
        // A named art wins, and the loaded picture is asked for only when the name is null or
        // empty. With neither, the place is hidden.
        picture.Image = picture.Art == "" ? ThemeController.Instance.GetPicture(asset) : null;
        picture.Enabled = picture.Art != "" || picture.Image != null;
    }

    protected override void RemoveTheme() => GetComponent<Picture>()!.Enabled = false;
}

/// <summary>Colours the shape beside it.</summary>
public sealed class ThemeImageColor : ThemeAbstractComponent
{
    protected override ThemeAssetType GetAssetType => ThemeAssetType.Color;

    protected override void ApplyTheme(ThemeAsset asset)
    {
        var graphic = GetComponent<Graphic>()!;
        var colour = ViewExtension.ConvertStringToColor(asset.AssetColor);
        // A text that gives no colour hides the shape, so the default colour set below isn't seen.
        graphic.Enabled = colour != null;
        graphic.Color = colour ?? default;
    }

    protected override void RemoveTheme() => GetComponent<Graphic>()!.Enabled = false;
}

/// <summary>Holds a view of the theme's own: an animation, a decoration.</summary>
public class ThemeCanvasObject : ThemeAbstractComponent
{
    private SceneObject? objectInstantiated;

    protected override ThemeAssetType GetAssetType => ThemeAssetType.CanvasObject;

    protected override void ApplyTheme(ThemeAsset asset)
    {
        // A theme can be applied repeatedly, on each enabling or ready signal. Without this, the
        // earlier object would be overwritten and never go back to the pool.
        RemoveTheme();
        if (ThemeController.Instance.GetView(asset) is not { } template) return;
        objectInstantiated = ObjectPool.Instance.SpawnFromPool(template, Frame.Position);
        objectInstantiated.SetParent(Object);
        // Its place may still have had another size.
        objectInstantiated.Frame.Scale = System.Numerics.Vector2.One;
    }

    protected override void RemoveTheme()
    {
        if (objectInstantiated.Exists()) ObjectPool.Instance.ReturnToPool(objectInstantiated);
        // Forgotten once returned, so that a second removal can't return the same object again.
        objectInstantiated = null;
    }
}
