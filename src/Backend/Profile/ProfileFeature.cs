using System.Text.RegularExpressions;
using Duzu.Backend.Api;
using Duzu.Backend.Players;
using Engine;

namespace Duzu.Backend.Profile;

/// <summary>What the others at a table see of a player, as the player wants it.</summary>
public sealed partial class ProfileFeature(PlayerStore players, Receipts receipts) : Feature
{
    private const int LongestName = 20;

    public override void Map(Routes routes) => routes.Change("/user/changePlayerProfile", Change);

    [GeneratedRegex("^[A-Z]{2,3}$")]
    private static partial Regex Country();

    private JSONNode Change(ApiCall call)
    {
        var player = call.Player;
        var name = string.Concat(call["snAvatarName"].Where(c => !char.IsControl(c))).Trim();
        if (name.Length is 0 or > LongestName) throw new ApiException(ReturnCode.BadParams, $"A name has 1 to {LongestName} characters");
        var avatar = call.Int("snAvatarId") is > 0 and var chosen ? chosen : player.Avatar;
        var country = Country().IsMatch(call["country"]) ? call["country"] : player.Country;
        players.SetProfile(player.Pid, name, avatar, country);
        var answer = JSONNode.Object();
        answer["name"] = name;
        answer["country"] = country;
        answer["rcpt"] = receipts.Issue(player.Pid);
        answer["snAvatarSnuid"] = "";
        return answer;
    }
}
