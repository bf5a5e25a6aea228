namespace Vantry.Game;

/// <summary>Chooses a number with a slider, and with two buttons that change it by one.</summary>
public sealed class AmountPicker : UINode
{
    private readonly Slider m_Slider = new() { WholeNumbers = true };
    private readonly TextButton m_BtnSubtract;
    private readonly TextButton m_BtnAdd;
    private int m_Max;
    private int m_CountWithoutMax;

    public AmountPicker()
        : base(nameof(AmountPicker))
    {
        Add(
            Ui.Row(
                    Ui.Button("−", Theme.Calm, () => m_Slider.KnobValue--).Sized(64, 52).As(out m_BtnSubtract),
                    m_Slider.Named("Slider").Flexible(),
                    Ui.Button("+", Theme.Calm, () => m_Slider.KnobValue++).Sized(64, 52).As(out m_BtnAdd)
                )
                .Stretched()
        );
        Preferred = SizeDelta = new Vector2(0, 60);
        m_Slider.Changed += _ => OnCountChanged();
    }

    /// <summary>Raised after each change, and also when <see cref="Set"/> is called.</summary>
    public event Action<int>? Changed;

    public int Count => m_Max < 1 ? m_CountWithoutMax : (int)m_Slider.KnobValue + 1;

    /// <param name="max">The highest number. With 1 or less there is nothing to choose.</param>
    /// <param name="count">The number at the beginning, limited by the highest one.</param>
    /// <param name="countWithoutMax">The chosen number if the highest one is 0.</param>
    public void Set(int max, int count, int countWithoutMax = 0)
    {
        m_Max = max;
        m_CountWithoutMax = countWithoutMax;
        m_Slider.MaxValue = max - 1;
        m_Slider.SetSilently(count - 1);
        OnCountChanged();
    }

    private void OnCountChanged()
    {
        m_BtnSubtract.IsEnabled = m_Max > 1 && Count > 1;
        m_BtnAdd.IsEnabled = Count < m_Max;
        Changed?.Invoke(Count);
    }
}
