using Duzu.Backend.Api;
using Engine;

namespace Duzu.Backend.Tutorial;

/// <summary>Offers a first game to players who have never finished one.</summary>
public sealed class TutorialFeature(Tutorials tutorials) : Feature
{
    public override void OnLogin(ApiCall call, JSONNode user)
    {
        if (call.Player.GamesPlayed > 0 || tutorials.Course.Games is not [var first, ..] games) return;
        user["firstGameData"] = Records.ToNode(first);
        user["firstGameDataV2"] = Records.ToNode(games);
    }
}
