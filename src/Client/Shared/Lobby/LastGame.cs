namespace Duzu;

/// <summary>Who came in where in the last game that the player has finished. Every player has their own, and it survives a restart.</summary>
public sealed class LastGame
{
    public sealed class Player
    {
        public string Name = "", Colour = "";
        /// <summary>The player's place, from 1 to 4; 0 for a player who left. A team shares its place.</summary>
        public int Place;
        public bool IsMe;
    }

    public List<Player> Players = [];

    private static string Key => DuzuCache.getPidBasedKey("tw:t:lastGame_");

    /// <summary>The last game of this player; null before the first one.</summary>
    public static LastGame? Load() => DuzuCacheReaderWriter.Instance.GetRecord<LastGame>(Key);

    public void Save() => DuzuCacheReaderWriter.Instance.SaveRecord(Key, this);
}
