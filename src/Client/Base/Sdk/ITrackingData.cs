namespace Vantor;

/// <summary>Marks what statistics can be counted with.</summary>
public interface ITrackingData;
