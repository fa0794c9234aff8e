/*
 * Holds a player's row, filled from one of two JSON forms, and keeps the shown text in step with
 * the points: assigning Points formats PointsDisplay at once. Both forms end with NameBot, which
 * needs Pid and Name to be read by then.
 */
namespace Duzu;

/// <summary>One player in any ranked list.</summary>
public sealed class LeaguePlayerInfo
{
    private const string CustomPicture = "-1", Bot = "BOT";

    private long points_;

    public string Pid = "", Name = "", Avatar = "", Snuid = "", Flag = "GLO", CustomPicUrl = "";
    /// <summary>The name to show, when there is one.</summary>
    public string Lname = "";
    public int Snid;
    public long LastUpdated, Rank = 1;
    /// <summary>The points are coins.</summary>
    public bool IsCoinEvent = true;
    public bool isRankingPointsLeague;

    public string PointsDisplay { get; private set; } = "0";
    public long Points
    {
        get => points_;
        set
        {
            points_ = value;
            RefreshPointsDisplay();
        }
    }

    /// <summary>Once more after a change of the language.</summary>
    public void RefreshPointsDisplay() => PointsDisplay = points_ == -1 ? "0" : Utils.GetNewLocaleNumber(points_);

    /// <summary>The form of the league service.</summary>
    public void Deserialize(JSONNode node)
    {
        // When the node has no "PID", the Pid set earlier is kept.
        if (node.Has("PID")) Pid = node["PID"].Text;
        (Avatar, Name, Lname, Snuid, Flag, Snid, LastUpdated) = (node["AV"].Text, node["NM"].Text, node["LN"].Text, node["SU"].Text, node["FL"].Text, node["SI"].Int, node["ILU"].Long);
        // Has to follow the line above, as it replaces the avatar read there with the mark for a
        // custom picture.
        if (node.Has("CP")) (CustomPicUrl, Avatar) = (node["CP"].Text, CustomPicture);
        if (node.Has("PP")) (Points, Rank) = (node["PP"]["PO"].Long, node["PP"]["RK"].Long);
        // Wins over the rank in "PP": with 7 there and 5 here the rank is 5. Without either it
        // stays as it was, 1 in a new object.
        if (node.Has("RN")) Rank = node["RN"].Long;
        NameBot();
    }

    /// <summary>The form of the leaderboards.</summary>
    public void DeserializeLeaderboard(JSONNode node, long rank, bool isCoinEvent)
    {
        (Pid, Avatar, Name, Snuid, Snid) = (node["pid"].Text, node["avatar"].Text, node["name"].Text, node["snuid"].Text, node["snid"].Int);
        (Points, Rank, IsCoinEvent) = (node["points"].Long, rank, isCoinEvent);
        NameBot();
    }

    private void NameBot()
    {
        // Applies to empty names alone, and minds the case: "BOT_17" gets the name, "bot_17"
        // doesn't.
        if (Name.Length == 0 && Pid.Contains(Bot, StringComparison.Ordinal)) Name = "Mr. Bot";
    }
}
