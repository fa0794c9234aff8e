/*
 * Connects the sticker album to clients: routes to see it, collect rewards and swap spare
 * stickers, and its part of the login. The work is done in Albums; after each change the whole
 * album is told again.
 */
using Duzu.Backend.Api;
using Duzu.Backend.Store;
using Engine;

namespace Duzu.Backend.Album;

/// <summary>An album for each season. Its stickers come in packs, which other features give.</summary>
public sealed class AlbumFeature(Albums albums) : Feature
{
    public override void Map(Routes routes)
    {
        routes.MapBundles(Albums.Bundles);
        // A change although it just asks, because telling an album may close the last season's and
        // send what it owed.
        routes.Change("/album/get", Tell);
        routes.Change("/album/collect", call =>
        {
            albums.Collect(call, call.Read<CollectAlbum>());
            return Tell(call);
        });
        routes.Change("/album/swap", call =>
        {
            albums.Swap(call);
            return Tell(call);
        });
    }

    private AlbumAnswer Tell(ApiCall call) => new() { album = albums.Tell(call.Pid) };

    public override void OnLogin(ApiCall call, JSONNode user) => user["album"] = Records.ToNode(albums.Tell(call.Pid));
}
