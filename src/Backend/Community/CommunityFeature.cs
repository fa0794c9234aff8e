using Duzu.Backend.Api;
using Duzu.Backend.Store;
using Engine;

namespace Duzu.Backend.Community;

/// <summary>Tells players of pages about the game, once there are any.</summary>
public sealed class CommunityFeature(ContentFiles content) : Feature
{
    private readonly Content<CommunityPages> pages_ = content.Open<CommunityPages>("community");

    public override void OnExtendedLogin(ApiCall call, JSONNode answer) => answer["community"] = Records.ToNode(pages_.Always);
}
