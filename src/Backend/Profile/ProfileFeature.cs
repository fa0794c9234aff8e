/*
 * Serves player profiles and changes the caller's own. Find gives one player in full and lets
 * other features add to it, FindMany gives short descriptions for a list of pids, and Change
 * checks the wish before PlayerStore writes it.
 */
using System.Text.RegularExpressions;
using Duzu.Backend.Api;
using Duzu.Backend.Inventory;
using Duzu.Backend.Players;
using Engine;

namespace Duzu.Backend.Profile;

/// <summary>What others see of a player, as the player wants it.</summary>
public sealed partial class ProfileFeature(PlayerStore players, Receipts receipts, Items items, PlayerPictures pictures, Features features) : Feature
{
    private const int MostAtOnce = 50;

    public override void Map(Routes routes)
    {
        routes.Change("/user/changePlayerProfile", Change);
        routes.Read("/user/profiles", FindMany);
        routes.Read("/user/profile", Find);
    }

    private JSONNode Find(ApiCall call)
    {
        _ = call.Pid;
        // Computer players have no past.
        if (players.Find(call.Read<FindProfile>().otherPid) is not { } player) throw new ApiException(ReturnCode.Error, "PLAYER_NOT_FOUND");
        var profile = Records.ToNode(new PlayerProfileModel
        {
            pid = player.Pid, name = player.Name, country = player.Country, avatar = player.Avatar, xp = player.Xp, earnings = player.Earnings, captures = player.Captures,
            played = player.GamesPlayed, won = player.GamesWon, wonByType = player.Games.won.ToDictionary(type => type.Key, type => (long)type.Value),
            streak = player.Games.streak, bestStreak = player.Games.bestStreak, things = items.Equipped(player.Pid), nameLook = features.FindNameLook(player.Pid),
        });
        // Runs on the finished node, so features see the values set above and write into the very
        // object that is returned.
        features.Tell(feature => feature.OnProfile(player, profile));
        return profile;
    }

    private ProfilesResponse FindMany(ApiCall call)
    {
        _ = call.Pid;
        // The limit applies before the lookups and counts unknown pids too. Those give null, which
        // OfType drops, so the answer can be shorter than the question: match by pid and not by
        // position. A pid asked for twice comes twice.
        return new() { profiles = [.. call.Read<FindProfiles>().pids.Split(',').Take(MostAtOnce).Select(players.Find).OfType<Player>().Select(Describe)] };
    }

    /// <summary>
    /// The level is worked out from xp at each call. The picture's name is filled in only for
    /// players who use their own picture, and is empty for others.
    /// </summary>
    private UserProfileData Describe(Player player) => new()
    {
        pid = player.Pid, name = player.Name, country = player.Country, avatar = player.Avatar, level = PlayerLevelsConfig.Shipped.GetLevelForXp(player.Xp),
        picture = player.Avatar == ChangeProfile.OwnPicture ? pictures.NameOf(player.Pid) : "",
    };

    [GeneratedRegex("^[A-Z]{2,3}$")]
    private static partial Regex Country();

    private ChangeProfileResponse Change(ApiCall call)
    {
        var (player, wish) = (call.Player, call.Read<ChangeProfile>());
        var name = PlayerNames.Clean(wish.snAvatarName);
        // Guests may change their picture alone.
        if (name != player.Name && !PlayerNames.IsFree(name)) throw new ApiException(ReturnCode.BadParams, "Nobody can have that name");
        var country = Country().IsMatch(wish.country) ? wish.country : player.Country;
        // Other avatar numbers keep the present one, as a malformed country does; only a name can
        // make the request fail.
        players.SetProfile(player.Pid, name, wish.snAvatarId is > 0 or ChangeProfile.OwnPicture ? wish.snAvatarId : player.Avatar, country);
        return new() { name = name, country = country, rcpt = receipts.Issue(player.Pid) };
    }
}
