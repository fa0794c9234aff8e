namespace Duzu.Backend.Album;

/// <summary>An album for each season. Its stickers come in packs, which other features give.</summary>
public sealed class AlbumFeature : Feature
{
}
