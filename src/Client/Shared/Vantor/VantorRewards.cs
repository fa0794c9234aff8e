namespace Vantor;

/// <summary>A reward of the live-ops library as it is promised.</summary>
public sealed class VantorRewardParams
{
    public AlbumPackParams? album;

    public sealed class AlbumPackParams
    {
        public CardPackParams? cardPack;
        /// <summary>The reward for players without the album.</summary>
        public JSONNode fallback = JSONNode.None;

        public sealed class CardPackParams
        {
            public string id = "";
        }
    }
}

/// <summary>A reward of the live-ops library as it was granted.</summary>
public sealed class VantorRewardData
{
    public AlbumRewards? albumRewards;
}

public sealed class AlbumRewards
{
    public AlbumCardPackRewardResponse? albumCardPackRewardResponse;
}

/// <summary>An opened pack of album cards: how many of each sticker.</summary>
public sealed class AlbumCardPackRewardResponse
{
    public string packId = "";
    public Dictionary<string, int> stickers = [];
}

public class RewardResponse
{
    [NonSerialized] public JSONNode RewardJson = JSONNode.None;
}
