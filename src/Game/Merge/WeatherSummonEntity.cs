namespace Vantry.Game;

/// <summary>A thing that summons the weather.</summary>
public sealed class WeatherSummonEntity : MergeItemEntity
{
    /// <summary>Counts down to the weather that was ordered, and through it.</summary>
    public void ShowUITimer()
    {
    }

    public void HideUIProgressEntity()
    {
    }

    public void PlayIdleAnim()
    {
    }

    public void PlayWorkAnim()
    {
    }
}
