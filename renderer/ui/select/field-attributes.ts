import { type UseFieldContext, useFieldContext } from '@ark-ui/react/field'

/** Returns the attributes that connect a control to the `Field` around it, if there is one. */
export function useFieldAttributes(id: string | undefined) {
  const field: UseFieldContext | undefined = useFieldContext()
  return {
    id: id ?? field?.ids.control,
    'aria-describedby': field?.ariaDescribedby,
    'aria-invalid': field?.invalid || undefined,
    'aria-errormessage': field?.invalid ? field.ids.errorText : undefined,
  }
}
