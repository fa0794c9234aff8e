namespace Duzu;

/// <summary>The end of an account, which the player can take back for some weeks, and what they have said of the game.</summary>
public sealed partial class UserController
{
    /// <summary>Nobody asks the player again.</summary>
    public void OnRatingGiven()
    {
        if (user_ is not { } model) return;
        model.RatingGiven = true;
        Log.Watch(Server.Call<EmptyResponse>("/user/setRatingGiven"));
    }

    /// <returns>False when it hasn't arrived.</returns>
    public async Task<bool> SendFeedback(string feedback, int rating) => (await Server.Call<EmptyResponse>("/user/feedbackSent", new GiveFeedback
    {
        rate = rating, feedback = feedback, ver = $"{DuzuCache.ClientVersion}", device = $"{Environment.OSVersion.Platform}",
        country = user_?.Country + "-from-the-desktop",
    })).Success;

    /// <returns>Whether the end of the account is planned.</returns>
    public static async Task<bool> DeleteUserAccount() => (await Server.Call<EmptyResponse>("/user/deleteAccount")).Success;
    public static async Task<bool> RevokeDeletionOfUserAccount() => (await Server.Call<EmptyResponse>("/user/revokeDeleteAccount")).Success;
}
