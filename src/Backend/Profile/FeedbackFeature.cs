/*
 * Stores ratings with their text, a new row for each accepted request, and looks in the same table
 * at login to tell the client whether this player has rated before. The feedback table must exist
 * already, as nothing here creates it.
 */
using Duzu.Backend.Api;
using Duzu.Backend.Store;
using Engine;

namespace Duzu.Backend.Profile;

/// <summary>Keeps what players think of the game.</summary>
public sealed class FeedbackFeature(Database database) : Feature
{
    public override void Map(Routes routes) => routes.Change("/user/feedbackSent", call =>
    {
        var feedback = call.Read<GiveFeedback>();
        // Checked before the insert, so a refused rating leaves no row and the player still counts
        // as not having rated.
        if (feedback.rating is < 1 or > GiveFeedback.MostStars || feedback.text.Length > GiveFeedback.LongestText) throw new ApiException(ReturnCode.BadParams, "One to five stars, and a few words");
        database.Execute("INSERT INTO feedback (pid, at, rating, text, version) VALUES ($pid, $at, $rating, $text, $version)", ("$pid", call.Pid), ("$at", ServerTime.Now.ToUnixTimeMilliseconds()),
            ("$rating", feedback.rating), ("$text", feedback.text), ("$version", feedback.version));
        return JSONNode.Object();
    });

    /// <summary>Whoever has said it isn't asked again.</summary>
    public override void OnLogin(ApiCall call, JSONNode user) =>
        user["ratingGivenStatus"] = database.Query("SELECT 1 FROM feedback WHERE pid = $pid LIMIT 1", _ => true, ("$pid", call.Pid)).Count > 0;
}
