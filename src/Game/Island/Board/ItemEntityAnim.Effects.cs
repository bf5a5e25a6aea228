namespace Vantry.Game;

public sealed partial class ItemEntityAnim
{
    private const int c_EffectPriority = 100;
    private const float c_Endless = 0;
    private const float c_EffectSeconds = 2;

    // The effects that have to be hidden when the entity is, or earlier.
    private readonly List<int> m_EffectSerialIds = [];

    public void CloseAllEffects()
    {
        m_EffectSerialIds.ForEach(static id => GameEntry.Entity.TryHideEntity(id));
        m_EffectSerialIds.Clear();
    }

    /// <summary>Shows that an elf works at the item.</summary>
    public void PlayWorkingAnim() => ShowTracked("CollectEff", c_Endless);

    /// <summary>Shows that an elf wakes up in the house.</summary>
    public void PlayElfWakeUpAnim() => ShowTracked("ElfWakeUpEff", c_Endless);

    /// <summary>Shows that the dragged item can be put into this one.</summary>
    public void PlayWaitToBeFilledEffect() => ShowTracked("CanPutEff", c_Endless);

    /// <summary>Plays the effect for an item that was won.</summary>
    public void PlayGetAnim() =>
        ShowTracked(
            "ObtainEff",
            c_EffectSeconds,
            data =>
            {
                data.SortingLayerID = m_Owner.SortingGroup.Layer;
                data.SortingOrder = m_Owner.SortingGroup.Order - 1;
                data.OnShow = effect => GameEntry.Entity.AttachEntity(effect, m_Owner);
            }
        );

    /// <summary>Plays the effect for an item that gives something.</summary>
    public void PlayClickAnim()
    {
        if (m_Owner.ItemDef.TapParticles != "")
        {
            ShowEffect(m_Owner.ItemDef.TapParticles, c_EffectSeconds);
        }
    }

    /// <summary>Plays the effect for an item that calls an elf.</summary>
    public void PlayResponseWorkAnim()
    {
        ReformedAnim(0.1f);
        ShowEffect("DoubleTapEff", c_EffectSeconds);
    }

    public void PlaySellAnim()
    {
        GameEntry.Sound.PlaySound(SoundId.Sell, m_Owner.Node);
        ReformedAnim(0.1f);
        ShowEffect("SellEff", c_EffectSeconds);
    }

    public void PlayStarUpAnim()
    {
        ReformedAnim(0.05f);
        ShowEffect("UpgradeEff", 1.2f);
    }

    public void PlayDisappearAnim() => ShowEffect("DisappearEff", 1);

    private void ShowTracked(string name, float existenceTime, Action<EffectEntityData>? prepare = null) =>
        m_EffectSerialIds.Add(ShowEffect(name, existenceTime, prepare));

    private int ShowEffect(string name, float existenceTime, Action<EffectEntityData>? prepare = null)
    {
        var data = new EffectEntityData(GameEntry.Entity.GenerateSerialId(), m_Owner.Node.LocalPosition) { ExistenceTime = existenceTime };
        prepare?.Invoke(data);
        GameEntry.Entity.ShowEntity<EffectEntity>("Effect/" + name, "Effect", c_EffectPriority, data);
        return data.Id;
    }
}
