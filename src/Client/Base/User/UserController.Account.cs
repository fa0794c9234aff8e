namespace Duzu;

/// <summary>The end of an account, which the player can take back for some weeks, and what they have said of the game.</summary>
public sealed partial class UserController
{
    /// <summary>Notes that the player has rated the game: nobody asks them again.</summary>
    public void OnRatingGiven()
    {
        if (user_ is not { } model) return;
        model.RatingGiven = true;
        Log.Watch(Server.Insist<EmptyResponse>("/user/setRatingGiven"));
    }

    public Task<ResponsePayload<EmptyResponse>> SendFeedback(string feedback, int rating) => Server.Call<EmptyResponse>("/user/feedbackSent", new GiveFeedback
    {
        rate = rating, feedback = feedback, ver = $"{DuzuCache.ClientVersion}", device = $"{Environment.OSVersion.Platform}",
        country = user_?.Country + "-from-the-desktop",
    });

    public static Task<ResponsePayload<EmptyResponse>> DeleteUserAccount() => Server.Call<EmptyResponse>("/user/deleteAccount");
    public static Task<ResponsePayload<EmptyResponse>> RevokeDeletionOfUserAccount() => Server.Call<EmptyResponse>("/user/revokeDeleteAccount");
}
