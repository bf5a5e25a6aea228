namespace Vantry.Game;

/// <summary>One part of a stage that is covered by fog, and the stars that have been collected for it.</summary>
public sealed class StageFogArea(DRStageFogArea row, int stars) : FogBank(row.Id), IStageCover
{
    private readonly StageCoverSign m_Sign = new();

    public string Price => "EntityUI/Prism";
    public int CurValue { get; private set; } = stars;

    /// <summary>The sign over the fog, if this part is among the next that can be lifted.</summary>
    public StageUIFogUnlockSignEntity? Sign => m_Sign.Entity;

    public int GetMaxValue() => StageRules.StarsToLift(row);

    public bool FitsUnlockCondition() => CurValue >= GetMaxValue();

    public override void Release()
    {
        m_Sign.Hide();
        base.Release();
    }

    public void AddStars(int count)
    {
        CurValue += count;
        Sign?.RefreshUnlock();
    }

    public void Unlock() => StageFogMgr.UnlockFogArea(this);

    public void TellWhatIsMissing() => TipsForm.ShowMessage(Texts.Get("Stage/Fog/Stars", CurValue, GetMaxValue()));

    public void Lift(Action onGone)
    {
        m_Sign.Hide();
        DriftAway(onGone);
    }

    public void ShowUIUnlockSign() => m_Sign.Show(this, UIFogUnlockSignPos ?? Vector3.Zero, SortingLayers.Effect);
}
