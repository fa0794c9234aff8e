namespace Duzu;

/// <summary>The places from where a profile was opened.</summary>
public static class PROFILE_VIEW_SOURCES
{
    public const string FRIENDS_POPUP = "friendsPopup", LEAGUE = "league", INBOX_POPUP = "inboxPopup", FRIENDS_POPUP_REMOVE = "friends_popup_remove";
}

/// <summary>Fetches the profiles that players' cards show. Each is kept until a table tells that the player has played more games.</summary>
public sealed class ProfileService : AbstractController<ProfileService>
{
    private readonly Dictionary<string, PlayerProfileModel> profileMetas = [];

    /// <param name="known">What the caller knows of the player. Its name and picture win over what the server says.</param>
    /// <returns>The player; null when the server didn't answer or doesn't know them any more, with the text that says so.</returns>
    public async Task<(PlayerProfileModel? Person, bool IsGone, string Reason)> GetProfile(PlayerProfileModel known, string source)
    {
        var isSelf = known.pid == UserController.GetCurrentUser()?.Pid;
        if (!isSelf && profileMetas.TryGetValue(known.pid, out var kept) && kept.played >= known.played) return (kept, false, "");
        if (NetworkController.Instance.IsUserOffline()) return (null, false, NetworkController.ReasonOf(NetworkController.RETURN_CODE_HOST_UNREACHABLE, ""));
        var answer = await Server.Call<PlayerProfileFetchResponse>("/user/profile", new FindProfile { otherPid = known.pid, source = source });
        if (answer is not { Success: true, Payload.profileModel: { } person }) return (null, answer.Success, answer.Success ? "PROFILE_GONE" : answer.Reason);
        (person.pid, person.avatar) = (known.pid, known.avatar);
        // Not every server tells what people play with, and in which league.
        if (person.things.Count == 0) (person.things, person.levels) = (known.things, known.levels);
        if (person.league == 0) person.league = known.league;
        if (known.name.Length > 0) person.name = known.name;
        // The player may have just changed the country, or put something else on, which is still on its way to the server.
        if (isSelf) (person.country, person.things, person.levels) = (known.country, known.things, known.levels);
        else profileMetas[known.pid] = person;
        return (person, false, "");
    }
}
