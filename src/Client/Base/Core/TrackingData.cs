using Vantor;

namespace Duzu;

/// <summary>A statistics counter that popups and actions carry along, so that their show and hide are counted under its names.</summary>
public class TrackingData : ITrackingData
{
    public string? counter;
    public int count;
    public string? kingdom, class_, phylum, family, genus;

    public TrackingData() { }

    public TrackingData(TrackingData other) : this(other.counter, other.count, other.kingdom, other.class_, other.phylum, other.family, other.genus) { }

    public TrackingData(string? counter, int count, string? kingdom, string? class_, string? phylum, string? family, string? genus) =>
        (this.counter, this.count, this.kingdom, this.class_, this.phylum, this.family, this.genus) = (counter, count, kingdom, class_, phylum, family, genus);
}
