namespace Vantry.Game;

/// <summary>A thing of the home island under the finger. A tap opens a house; nothing is moved unless the street is rearranged.</summary>
public class MockItemEntityInteractive : ItemEntityInteractive
{
    protected MockItemEntity? MockItemOwner => Owner as MockItemEntity;

    public override bool IsInADraggableState => false;

    protected override void OnSelectStart(Vector2 worldPos, bool previousCanShowInfoBarPanel) => m_SelectedNum++;

    protected override void OnSelectOver(float selectTime)
    {
        if (m_SelectedNum % 2 == 0)
        {
            HideSeletedInteractiveUI(true);
            Owner!.OnDoubleClick();
            return;
        }
        Owner!.CheckClickInteractiveShowUI();
        Owner.OnClick();
    }

    protected override void OnDeSelect(bool isNeedHideInfoBar, bool isNeedSaveEdit) => HideSeletedInteractiveUI(isNeedHideInfoBar);
}
