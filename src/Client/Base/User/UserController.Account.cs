namespace Duzu;

/// <summary>An answer of which only the success counts.</summary>
public sealed class AccountDeleteResponse;

/// <summary>The end of an account, which the player can take back for some weeks, and what they have said of the game.</summary>
public sealed partial class UserController
{
    /// <summary>Nobody asks the player again.</summary>
    public void OnRatingGiven()
    {
        if (user_ is not { } model) return;
        model.RatingGiven = true;
        NetworkController.Instance.PostRequestAsync<EmptyResponse>(Api("/user/setRatingGiven"), getRequestParams());
    }

    /// <returns>False when it hasn't arrived.</returns>
    public async Task<bool> SendFeedback(string feedback, int rating) => (await Server.Call<EmptyResponse>("/user/feedbackSent", new GiveFeedback
    {
        rate = rating, feedback = feedback, ver = $"{DuzuCache.ClientVersion}", device = $"{Environment.OSVersion.Platform}",
        country = user_?.Country + "-from-the-desktop",
    })).Success;

    public void DeleteUserAccount(Action<ResponsePayload<AccountDeleteResponse>> callback) => AskForDeletion("/user/deleteAccount", callback);
    public void RevokeDeletionOfUserAccount(Action<ResponsePayload<AccountDeleteResponse>> callback) => AskForDeletion("/user/revokeDeleteAccount", callback);

    private void AskForDeletion(string path, Action<ResponsePayload<AccountDeleteResponse>> callback)
    {
        var form = new Dictionary<string, string> { ["access_token"] = user_?.AccessToken ?? "", ["pid"] = user_?.Pid ?? "", ["duid"] = DuzuCache.Duid };
        NetworkController.Instance.PostRequestAsync(ConfigurationController.Instance.BaseConfiguration.StateServerAddress + path, form, callback);
    }
}
