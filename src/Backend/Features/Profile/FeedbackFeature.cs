/*
 * Stores ratings with their texts as rows of a table, and keeps a flag for players who report a
 * rating through the other route. At login either the flag or a row is enough to count as given;
 * the flag is looked at first, which spares the query.
 */
namespace Duzu.Backend.Profile;

/// <summary>Keeps what players think of the game.</summary>
public sealed class FeedbackFeature(PlayerStates states, Database database) : Feature
{
    public sealed class FeedbackState : PlayerState
    {
        public bool isGiven;
    }

    public override void Map(Routes routes)
    {
        routes.Change("/user/feedbackSent", Keep);
        routes.Change("/user/setRatingGiven", call =>
        {
            var state = states.Read<FeedbackState>(call.Pid);
            state.isGiven = true;
            states.Save(state);
            return JSONNode.Object();
        });
    }

    private JSONNode Keep(ApiCall call)
    {
        var feedback = call.Read<GiveFeedback>();
        // Zero stars pass, and so does a text of just LongestText characters. The check stands
        // before the insert, so refused feedback leaves no row that would count at login.
        if (feedback.rate is < 0 or > GiveFeedback.MostStars || feedback.feedback.Length > GiveFeedback.LongestText)
            throw new ApiException(ReturnCode.BadParams, "Up to five stars, and a few words");
        database.Execute("INSERT INTO feedback (pid, at, rating, text, version) VALUES ($pid, $at, $rating, $text, $version)", ("$pid", call.Pid),
            ("$at", ServerTime.Now.ToUnixTimeMilliseconds()),
            ("$rating", feedback.rate), ("$text", feedback.feedback), ("$version", feedback.ver));
        return JSONNode.Object();
    }

    /// <summary>Tells whether the player has said what they think: then they aren't asked again.</summary>
    public override void OnLogin(ApiCall call, JSONNode user) =>
        user["ratingGivenStatus"] = states.Read<FeedbackState>(call.Pid).isGiven
            || database.Query("SELECT 1 FROM feedback WHERE pid = $pid LIMIT 1", _ => true, ("$pid", call.Pid)).Count > 0;
}
